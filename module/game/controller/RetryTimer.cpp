/*
 * One repeating timer serves both the second request and the giving up; `isRepeated` tells the two
 * ticks apart.
 */
#include "module/game/controller/RetryTimer.h"

#include "module/sdk/pb/KeepAlive.h"

void RetryTimer::start(std::function<void()> sendRequest, std::function<void()> giveUp) {
  constexpr double kReplyTimeout = 10;
  stop();
  sendRequest();
  timer_ = scheduler().every(
      this, kReplyTimeout,
      [this, sendRequest, giveUp = std::move(giveUp), isRepeated = false]() mutable {
        if (!keepAlive().isLogin()) return;
        if (!std::exchange(isRepeated, true)) return sendRequest();
        // Stopped first, because giveUp() may start this timer again.
        stop();
        giveUp();
      });
}
