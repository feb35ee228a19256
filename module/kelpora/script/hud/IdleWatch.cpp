// Makes the player leave the room if he hasn't shot for 3 minutes. A notice counts the last 30
// seconds. Taps in a window also show that he is active. Time in the background, in a guide or in a
// bonus game doesn't count.
#include "engine/core/Text.h"
#include "engine/scene/Director.h"
#include "module/game/controller/RoomEntry.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/guides/IsCovered.h"
#include "module/kelpora/script/hud/ExitNotice.h"
#include "module/kelpora/script/room/Room.h"

namespace {

class IdleWatch : public Node {
 public:
  explicit IdleWatch(Room& room) : room_(room) {
    scheduleUpdate([this](double seconds) { update(seconds); });
    director().onInput.connect(this, [this] {
      if (isCovered(room_)) idleSeconds_ = 0;
    });
  }

 private:
  void update(double seconds) {
    constexpr double kMaxIdleSeconds = 180, kNoticeSeconds = 30;
    if (isGuideVisible() || isBonusGameInFront()) return;
    const SeatRecord* ownSeat = room_.ownSeat();
    if (!ownSeat || std::exchange(lastShotAt_, ownSeat->lastShotAt) != ownSeat->lastShotAt)
      idleSeconds_ = 0;
    idleSeconds_ += seconds;
    const double secondsLeft = kMaxIdleSeconds - idleSeconds_;
    notice_.setText(secondsLeft > kNoticeSeconds
                        ? ""
                        : textf("由于您长时间未发射子弹，将在%d秒后自动退出", int(secondsLeft)));
    if (secondsLeft > 0) return;
    idleSeconds_ = 0;  // restart, in case the server doesn't let him leave
    roomEntry().leave();
  }

  Room& room_;
  ExitNotice notice_;
  int64_t lastShotAt_ = 0;  // server time in ms
  double idleSeconds_ = 0;
};
REGISTER_ROOM_PART(IdleWatch, RoomLayer::Front);

}  // namespace
