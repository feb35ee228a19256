// Shows how long the phoenix stays, while it is active.
#include <algorithm>

#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/VQTimeUtil.h"

namespace {

// Polls the hunt in the room data on each update, so it needs no signal when the hunt starts,
// changes or ends.
class PhoenixButton : public PartsNode {
 public:
  explicit PhoenixButton(Room& room) : room_(room) {
    addChild(loadLayout("kelpora/res/skills/PhoenixButton.csb"));
    // The position depends on the player's own seat, so the arrival of others doesn't move the
    // button.
    room.playerSeated.connect(this, [this](const SeatRecord& player) {
      if (player.isSelf) placeNearGun(player);
    });
    scheduleUpdate([this](double) { refresh(); });
    refresh();
  }

 private:
  void refresh() {
    const auto& hunt = room_.roomData.worldBossHunt;
    // With an endsAt of 0 the button stays visible while the hunt is active, and shows 00:00.
    const int64_t millisLeft = hunt.endsAt - VQTimeUtil::getCurrentServerTime();
    // The message about the end can be lost with the connection.
    setVisible(hunt.isActive && (!hunt.endsAt || millisLeft > 0));
    // 125,900 ms give 125 s, shown as 02:05. Minutes run past 59: 3,700 s are 61:40.
    const int secondsLeft = int(std::max<int64_t>(millisLeft, 0) / 1000);
    setText("Text_left", textf("%02d:%02d", secondsLeft / 60, secondsLeft % 60));
  }
  void placeNearGun(const SeatRecord& ownSeat) {
    setPosition(room_.fieldView.isLeft(ownSeat.seatNumber) ? 663 : 617,
                room_.fieldView.visibleArea().y + 140);
  }

  Room& room_;
};
REGISTER_ROOM_PART(PhoenixButton, RoomLayer::Seats,
                   [](const Zone& zone) { return zone.hasWorldBoss; });

}  // namespace
