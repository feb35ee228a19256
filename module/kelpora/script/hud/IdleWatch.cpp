// A player who doesn't shoot for three minutes leaves his seat to others. The last half minute he
// is told. Time that the game spends in the background doesn't count.
#include "engine/core/Text.h"
#include "engine/layout/Layout.h"
#include "module/game/controller/RoomEntry.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

namespace {

class IdleWatch : public Node, Parts {
 public:
  explicit IdleWatch(Room& room) : Parts(static_cast<Node&>(*this)), room_(room) {
    addChild(loadLayout("kelpora/res/hud/Idle.csb"));
    setPositionY((room.getContentSize().height - Sight::kField.height) / 2);
    setVisible(false);
    scheduleUpdate([this](double seconds) { pass(seconds); });
  }

 private:
  void pass(double seconds) {
    constexpr double kMost = 180, kTold = 30;
    const SeatRecord* own = room_.own();
    if (!own || std::exchange(lastShot_, own->lastFireTime) != own->lastFireTime) idle_ = 0;
    idle_ += seconds;
    const double left = kMost - idle_;
    setVisible(left <= kTold);
    if (left > kTold) return;
    setText("Text_idle", textf("由于您长时间未发射子弹，将在%d秒后自动退出", int(left)));
    if (left > 0) return;
    idle_ = 0;  // it begins again, should the server keep him
    roomEntry().leave();
  }

  Room& room_;
  int64_t lastShot_ = 0;
  double idle_ = 0;
};
REGISTER_ROOM_PART(IdleWatch, RoomLayer::Front);

}  // namespace
