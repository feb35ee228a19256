// Shows the server's notices in a room, as in the lobby.
#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/room/Room.h"

namespace {

struct Notices : Node {
  explicit Notices(Room& room) {
    constexpr float kTopDistance = 140, kNoticesWidth = 600;
    const float noticesY = room.getContentSize().height - kTopDistance;
    // Only when the scene is running: the notices need that.
    performWithDelay(
        [this, noticesY] {
          hall().open("showBorn", {{"x", 640}, {"y", noticesY}, {"width", kNoticesWidth}}, this);
        },
        0);
  }
};
REGISTER_ROOM_PART(Notices, RoomLayer::Menu);  // the buttons stay in front

}  // namespace
