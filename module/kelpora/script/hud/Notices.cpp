// Shows the server's notices in a room, as in the lobby.
#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/room/Room.h"

namespace {

struct Notices : Node {
  explicit Notices(Room& room) {
    constexpr float kFromTop = 140, kWidth = 600;
    const float top = room.getContentSize().height - kFromTop;
    // Only when the scene is running: the notices need that.
    performWithDelay(
        [this, top] { hall().open("showBorn", {{"x", 640}, {"y", top}, {"width", kWidth}}, this); },
        0);
  }
};
REGISTER_ROOM_PART(Notices, RoomLayer::Menu);  // the buttons stay in front

}  // namespace
