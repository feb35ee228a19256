/*
 * Carries a draw from the request to the list of prizes. The reply first changes the player's
 * items, then a HeldItems object holds the won ones back, and a shared handle to it goes to the
 * code that shows the draw. Letting go of the last handle starts runWhenLoggedIn, which delays the
 * list until the login state allows it.
 */
#include "module/hall2/script/component/HeldPrizes.h"

#include <algorithm>
#include <vector>

#include "engine/core/Scheduler.h"
#include "engine/scene/Node.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Ask.h"

namespace {

// For real goods the player still has to enter his address.
void showPrizeList(const Value& items) {
  // A draw that won nothing opens no list.
  if (items.empty()) return;
  const bool isAnyPosted = std::ranges::any_of(
      items, [](const Value& item) { return isRealGoods(item["growId"].toInt()); });
  hall().show_RewardList(items, &hall(), [isAnyPosted] {
    if (isAnyPosted) newTip("实物奖励请到邮件里面领取填写信息！");
  });
}

// Ties the announcement to a lifetime: the holds are taken in the constructor, and the destructor
// schedules the callback.
class HeldItems {
 public:
  HeldItems(const Value& items, std::function<void()> onReleased)
      : onReleased_(std::move(onReleased)) {
    for (const Value& item : items)
      holds_.push_back(data().player.hold(int(item["growId"].toInt()), item["value"].toInt()));
  }
  ~HeldItems() { runWhenLoggedIn(onReleased_); }
  HeldItems(const HeldItems&) = delete;
  HeldItems& operator=(const HeldItems&) = delete;

 private:
  const std::function<void()> onReleased_;
  std::vector<Hold> holds_;
};

// Subtracts the price before adding the prizes, since both may be the same item. Some replies list
// the price: in separate fields, or as negative numbers.
void updateItems(const Value& changes, const Value& price, const Value& reply) {
  Value paidItems = Value::list();
  if (reply.has("consumeGrowId"))
    paidItems = itemsOf(reply["consumeGrowId"], reply["consumeGrowValue"]);
  // These entries are added to the separate fields, if the reply has both.
  for (const Value& item : changes)
    if (const int64_t count = item["value"].toInt(); count < 0 && count != ShopData::Permanent)
      paidItems.push({{"growId", item["growId"]}, {"value", -count}});
  // The displayed price counts only if the reply named no payment. With a displayed price of 100
  // and a reply listing -80, 80 is subtracted and the 100 is ignored.
  for (const Value& item : paidItems.empty() ? price : paidItems)
    data().player.addGrow(int(item["growId"].toInt()), -item["value"].toInt());
  data().player.addItems(changes);
}

}  // namespace

// During a reconnection it waits: the player couldn't see the message.
void runWhenLoggedIn(std::function<void()> callback, double delay) {
  // The timer belongs to the hall, since the screen that started it may be closing. Even a delay
  // of 0 goes through the scheduler, so the callback doesn't run inside a destructor.
  scheduler().after(&hall(), delay, [callback = std::move(callback)] {
    const auto state = loginManager().state();
    // The state is read when the timer fires. Succ runs the callback, Relogining checks again
    // after one second, and in other states the callback is dropped.
    if (state == LoginManager::State::Succ) callback();
    if (state == LoginManager::State::Relogining) runWhenLoggedIn(callback, 1);
  });
}

bool warnIfAnimating(const HeldPrizes& prizes) {
  if (prizes) newTip("点击太快了！");
  return bool(prizes);
}

void askForDraw(Node& screen, const PrizeDraw& draw,
                std::function<void(const Value& reply, const HeldPrizes& won)> showDraw) {
  ask(
      screen, draw.request, draw.record, {}, {},
      [=, &screen, screenCheck = AliveCheck(&screen),
       showDraw = std::move(showDraw)](const Value& reply) {
        const Value items = draw.items(reply);
        // Without a separate list of changes, the won items are what changes.
        updateItems(draw.changes ? draw.changes(reply) : items, draw.price, reply);
        // The hold covers the items read above, while the list reads the reply again upon release,
        // so the callback keeps its own copies of `draw` and `reply`.
        const HeldPrizes won = std::make_shared<HeldItems>(items, [draw, reply] {
          draw.showPrizes ? draw.showPrizes(reply)
                          : showPrizeList(draw.items(reply));  // `items` may return more now
        });
        if (screenCheck.alive() && screen.isRunning()) showDraw(reply, won);
      },
      [refused = draw.refused](const Value&) {
        if (refused) refused();
      });
}
