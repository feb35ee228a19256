#include "module/game/controller/RetryTimer.h"

#include "module/game/controller/KeepAlive.h"

void RetryTimer::start(std::function<void()> request, std::function<void()> giveUp) {
  constexpr double kReplyTimeout = 10;
  stop();
  request();
  timer_ =
      scheduler().every(this, kReplyTimeout,
                        [this, request, giveUp = std::move(giveUp), isRepeated = false]() mutable {
                          if (!keepAlive().isLogin()) return;
                          if (!std::exchange(isRepeated, true)) return request();
                          stop();
                          giveUp();
                        });
}
