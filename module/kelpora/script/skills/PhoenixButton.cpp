// Shows how long the phoenix stays, while it is active.

#include "engine/core/Text.h"
#include "engine/draw/Label.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

// Minutes are not split into hours: 125 gives 02:05, and 3725 gives 62:05.
std::string leftText(int64_t seconds) {
  return textf("%02d:%02d", int(seconds / 60), int(seconds % 60));
}

// Starts hidden. The start message shows it, the stop message hides it, and the messages with a
// residueTime correct the end in between.
class PhoenixButton : public PartsNode {
 public:
  explicit PhoenixButton(Room& room) : room_(room) {
    addChild(loadLayout("kelpora/res/skills/PhoenixButton.csb"));
    setVisible(false);
    room.playerSeated.connect(this, [this](const SeatRecord& player) {
      if (player.isSelf) place(player);
    });
    // The phoenix may have left while the program was in the background.
    room.cleared.connect(this, [this] {
      if (VQTimeUtil::getCurrentServerTime() >= ends_) setVisible(false);
    });
  }

  // Several messages contain the remaining time.
  void updateEnd(const Value& message) {
    if (!message.has("residueTime")) return;
    // Each message replaces the end and does not add to it. At a server time of 1,000,000, a
    // residueTime of 90,000 sets the end to 1,090,000, which leaves 90 s, or 01:30.
    ends_ = VQTimeUtil::getCurrentServerTime() + message["residueTime"].toInt();
    countdown(part<Label>("Text_left"), ends_, {}, leftText);
  }

 private:
  void place(const SeatRecord& own) {
    setPosition(room_.fieldView.isLeft(own.seat) ? 663 : 617,
                room_.fieldView.visibleArea().y + 140);
  }

  Room& room_;
  int64_t ends_ = 0;  // server time in ms
};
REGISTER_ROOM_PART(PhoenixButton, RoomLayer::Seats,
                   [](const Zone& zone) { return zone.worldBoss; });

// The part is registered only for zones with worldBoss, so the pointer can be null in other rooms,
// and the message then has no effect.
void with(Room& room, auto act) {
  if (auto* button = room.part<PhoenixButton>()) act(*button);
}

void updateEnd(Room& room, const Value& message) {
  with(room, [&](PhoenixButton& button) { button.updateEnd(message); });
}

const bool handlers = Room::addHandlers({
    {"kvor_world_boss_start",
     [](Room& room, const Value& message) {
       with(room, [&](PhoenixButton& button) {
         // Only a start message that has this field makes the button visible. The end is updated
         // in both cases, even while the button is hidden.
         if (message.has("first")) button.setVisible(true);
         button.updateEnd(message);
       });
     }},
    {"kvor_create_world_boss_fish", updateEnd},
    {"kvor_world_boss_fish_hp", updateEnd},
    {"kvor_world_boss_hp_discolor", updateEnd},
    {"kvor_world_boss_stop",
     [](Room& room, const Value&) {
       with(room, [](PhoenixButton& button) { button.setVisible(false); });
     }},
});

}  // namespace
