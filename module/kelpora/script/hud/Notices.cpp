// The server's notices run through a room, too.
#include "module/hall2/script/Hall.h"
#include "module/kelpora/script/room/Room.h"

namespace {

struct Notices : Node {
  explicit Notices(Room& room) {
    constexpr float kFromTop = 140, kWidth = 600;
    const float top = room.getContentSize().height - kFromTop;
    // The strip belongs to a screen that runs.
    performWithDelay(
        [this, top] { hall().open("showBorn", {{"x", 640}, {"y", top}, {"width", kWidth}}, this); },
        0);
  }
};
REGISTER_ROOM_PART(Notices, RoomLayer::Menu);  // the buttons stay in front

}  // namespace
