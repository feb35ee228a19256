#include "module/game/controller/RetryTimer.h"

#include "module/game/controller/KeepAlive.h"

void RetryTimer::start(std::function<void()> question, std::function<void()> giveUp) {
  constexpr double kPatience = 10;
  stop();
  question();
  timer_ = scheduler().every(this, kPatience,
                             [this, question, giveUp = std::move(giveUp), asked = false]() mutable {
                               if (!keepAlive().isLogin()) return;
                               if (!std::exchange(asked, true)) return question();
                               stop();
                               giveUp();
                             });
}
