#include "module/hall2/script/views/ActiveViews/RevealPage.h"

#include "engine/core/Scheduler.h"
#include "module/game/controller/KeepAlive.h"

namespace {

void showWon(const Value& items) {
  if (!items.empty() && keepAlive().isLogin()) hall().show_RewardList(items);
}

}  // namespace

void RevealPage::draw(std::string_view request, const Value& record, const Draw& draw) {
  const auto begin = [draw, this](const Value& reply) {
    const double seconds = draw.play(reply);
    hold(seconds);
    scheduler().after(&hall(), seconds, [won = draw.won(reply)] { showWon(won); });
    scheduler().after(this, seconds,
                      [=, this] { draw.then ? change(draw.then, reply) : refresh(); });
  };
  ask(*this, request, record, begin, {}, [page = Watch(this), won = draw.won](const Value& reply) {
    if (!page.alive()) showWon(won(reply));
  });
}
