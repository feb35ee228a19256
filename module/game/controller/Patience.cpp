/*
 * Asks a question at once and once more after ten seconds, and gives up at the next tick.
 */
#include "module/game/controller/Patience.h"

#include "module/game/controller/KeepAlive.h"

void Patience::ask(std::function<void()> question, std::function<void()> giveUp) {
  constexpr double kPatience = 10;
  end();
  question();
  timer_ = scheduler().every(this, kPatience,
                             [this, question, giveUp = std::move(giveUp), asked = false]() mutable {
                               // Ticks without a login don't count, so giving up can take longer
                               // than 20 seconds.
                               if (!keepAlive().isLogin()) return;
                               if (!std::exchange(asked, true)) return question();
                               end();
                               giveUp();
                             });
}
