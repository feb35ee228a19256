#include "module/kelpora/script/guides/IsCovered.h"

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
    scheduleUpdate([&room](double) {
      auto& waitingWindows = room.roomData.waitingWindows;
      if (waitingWindows.empty() || isCovered(room) || isGuideVisible()) return;
      const auto open = std::move(waitingWindows.front());
      waitingWindows.pop_front();
      open();
    });
  }
};
REGISTER_ROOM_PART(WaitingWindows, RoomLayer::Front);

// After the reconnection another Room opens them. It would close a window of this one.
const bool areHandlersAdded = Room::addHandlers({{"disconnect", [](Room& room, const Value&) {
                                                    room.part<WaitingWindows>()->unscheduleUpdate();
                                                  }}});

}  // namespace
