// A player who doesn't shoot for three minutes leaves his seat to others. The last half minute he
// is told. Whoever taps in a window is there, too; and no time passes in the background, nor while
// a guide or a play keeps the gun from him.
#include "engine/core/Text.h"
#include "engine/scene/Director.h"
#include "module/game/controller/RoomEntry.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/hud/ExitNotice.h"
#include "module/kelpora/script/room/InFront.h"
#include "module/kelpora/script/room/Room.h"

namespace {

class IdleWatch : public Node {
 public:
  explicit IdleWatch(Room& room) : room_(room) {
    scheduleUpdate([this](double seconds) { pass(seconds); });
    director().onInput.connect(this, [this] {
      if (isCovered(room_)) idle_ = 0;
    });
  }

 private:
  void pass(double seconds) {
    constexpr double kMost = 180, kTold = 30;
    if (isGuiding() || isPlaying()) return;
    const SeatRecord* own = room_.ownSeat();
    if (!own || std::exchange(lastShot_, own->lastFireTime) != own->lastFireTime) idle_ = 0;
    idle_ += seconds;
    const double left = kMost - idle_;
    notice_.say(left > kTold ? "" : textf("由于您长时间未发射子弹，将在%d秒后自动退出", int(left)));
    if (left > 0) return;
    idle_ = 0;  // it begins again, should the server keep him
    roomEntry().leave();
  }

  Room& room_;
  ExitNotice notice_;
  int64_t lastShot_ = 0;
  double idle_ = 0;
};
REGISTER_ROOM_PART(IdleWatch, RoomLayer::Front);

}  // namespace
