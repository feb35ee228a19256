#include "module/kelpora/script/guides/IsCovered.h"

#include "module/game/controller/RoomEntry.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/utils/PopupManager.h"
#include "module/kelpora/script/wins/WinAnimations.h"

bool isCovered(const Node& node) {
  const Room* room = Room::current();
  const bool isInRoom = room && (&node == room || node.isDescendantOf(*room));
  return (isInRoom && room->part<WinAnimations>()->coversRoom()) || isUnderWindow(node);
}

namespace {

class WaitingWindows : public Node {
 public:
  explicit WaitingWindows(Room& room) {
    // A reconnection replaces the room and closes its windows, so they open after it. When the
    // player returns to the program, the reconnection may begin a moment later.
    constexpr double kMinFreeSeconds = 0.2;
    scheduleUpdate([&room, freeSeconds = 0.](double seconds) mutable {
      auto& waitingWindows = room.roomData.waitingWindows;
      const bool isPlaying = roomEntry().isInRoom() && !roomEntry().isWaiting() && room.ownSeat();
      const bool canOpen =
          !waitingWindows.empty() && isPlaying && !isCovered(room) && !isGuideVisible();
      freeSeconds = canOpen ? freeSeconds + seconds : 0;
      if (freeSeconds < kMinFreeSeconds) return;
      const auto open = std::move(waitingWindows.front());
      waitingWindows.pop_front();
      open();
    });
  }
};
REGISTER_ROOM_PART(WaitingWindows, RoomLayer::Front);

}  // namespace
