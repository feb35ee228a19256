// Shows how long the phoenix stays, while it is active.

#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "engine/node/Label.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

std::string remainingText(int64_t seconds) {
  return textf("%02d:%02d", int(seconds / 60), int(seconds % 60));
}

class PhoenixButton : public PartsNode {
 public:
  explicit PhoenixButton(Room& room) : room_(room) {
    addChild(loadLayout("kelpora/res/skills/PhoenixButton.csb"));
    setVisible(false);
    room.playerSeated.connect(this, [this](const SeatRecord& player) {
      if (player.isSelf) placeNearGun(player);
    });
    // The phoenix may have left while the program was in the background.
    room.cleared.connect(this, [this] {
      if (VQTimeUtil::getCurrentServerTime() >= endsAt_) setVisible(false);
    });
  }

  // Several messages contain the remaining time.
  void updateEndTime(const Value& message) {
    if (!message.has("residueTime")) return;
    endsAt_ = VQTimeUtil::getCurrentServerTime() + message["residueTime"].toInt();
    showCountdown(part<Label>("Text_left"), endsAt_, {}, remainingText);
  }

 private:
  void placeNearGun(const SeatRecord& ownSeat) {
    setPosition(room_.fieldView.isLeft(ownSeat.seatNumber) ? 663 : 617,
                room_.fieldView.visibleArea().y + 140);
  }

  Room& room_;
  int64_t endsAt_ = 0;  // server time in ms
};
REGISTER_ROOM_PART(PhoenixButton, RoomLayer::Seats,
                   [](const Zone& zone) { return zone.hasWorldBoss; });

void withButton(Room& room, auto act) {
  if (auto* button = room.part<PhoenixButton>()) act(*button);
}

void updateEndTime(Room& room, const Value& message) {
  withButton(room, [&](PhoenixButton& button) { button.updateEndTime(message); });
}

const bool areHandlersAdded = Room::addHandlers({
    {"kvor_world_boss_start",
     [](Room& room, const Value& message) {
       withButton(room, [&](PhoenixButton& button) {
         if (message.has("first")) button.setVisible(true);
         button.updateEndTime(message);
       });
     }},
    {"kvor_create_world_boss_fish", updateEndTime},
    {"kvor_world_boss_fish_hp", updateEndTime},
    {"kvor_world_boss_hp_discolor", updateEndTime},
    {"kvor_world_boss_stop",
     [](Room& room, const Value&) {
       withButton(room, [](PhoenixButton& button) { button.setVisible(false); });
     }},
});

}  // namespace
