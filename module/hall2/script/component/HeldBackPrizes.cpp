/*
 * Sends a draw request, books the price and the prizes as soon as the reply arrives, and lets an
 * animation run before the player sees what was won. The animation receives a shared handle to a
 * PrizeHold. When the last copy goes, the destructor schedules the prize list through
 * runWhenLoggedIn.
 */
#include "module/hall2/script/component/HeldBackPrizes.h"

#include <algorithm>
#include <vector>

#include "engine/node/Node.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/managers/LoginManager.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/sdk/pb/Ask.h"

namespace {

// For real goods the player still has to enter his address.
void showPrizeList(const Value& items) {
  if (items.empty()) return;
  // Worked out now, so that the callback keeps one bool instead of the items.
  const bool hasPhysicalItem = std::ranges::any_of(
      items, [](const Value& item) { return isPhysicalItem(item["growId"].toInt()); });
  hall().show_RewardList(items, &hall(), [hasPhysicalItem] {
    if (hasPhysicalItem) newTip("实物奖励请到邮件里面领取填写信息！");
  });
}

// The object behind HeldBackPrizes.
class PrizeHold {
 public:
  PrizeHold(const Value& items, std::function<void()> onReleased)
      : onReleased_(std::move(onReleased)) {
    for (const Value& item : items)
      heldBackWins_.push_back(
          data().player.holdBack(int(item["growId"].toInt()), item["value"].toInt()));
  }
  // The callback is passed as a copy, because it runs after this object and its members are gone.
  ~PrizeHold() { runWhenLoggedIn(onReleased_); }
  // A copied hold would announce the same prizes twice.
  PrizeHold(const PrizeHold&) = delete;
  PrizeHold& operator=(const PrizeHold&) = delete;

 private:
  const std::function<void()> onReleased_;
  std::vector<HeldBackWin> heldBackWins_;
};

// Subtracts the price before adding the prizes, since both may be the same item. Some replies list
// the price: in separate fields, or as negative numbers.
void updateItems(const Value& changedItems, const Value& price, const Value& reply) {
  Value paidItems = Value::list();
  if (reply.has("consumeGrowId"))
    paidItems = itemsOf(reply["consumeGrowId"], reply["consumeGrowValue"]);
  // A count of -500 becomes a payment of 500. ShopData::Permanent is excluded so that it is never
  // taken for a payment.
  for (const Value& item : changedItems)
    if (const int64_t count = item["value"].toInt(); count < 0 && count != ShopData::Permanent)
      paidItems.push({{"growId", item["growId"]}, {"value", -count}});
  for (const Value& item : paidItems.empty() ? price : paidItems)
    data().player.addGrow(int(item["growId"].toInt()), -item["value"].toInt());
  data().player.addItems(changedItems);
}

}  // namespace

bool warnIfAnimating(const HeldBackPrizes& prizes) {
  if (prizes) newTip("点击太快了！");
  return bool(prizes);
}

void askForDraw(Node& screen, const PrizeDraw& draw,
                std::function<void(const Value& reply, const HeldBackPrizes& heldBackPrizes)>
                    playDrawAnimation) {
  // The reply arrives after this function has returned, so the lambda copies `draw`. The screen
  // can't be copied, hence the alive check beside its reference.
  askServer(
      screen, draw.request, draw.requestFields, {}, {},
      [=, &screen, screenAliveCheck = AliveCheck(&screen),
       playDrawAnimation = std::move(playDrawAnimation)](const Value& reply) {
        const Value items = draw.getWonItems(reply);
        updateItems(draw.getChangedItems ? draw.getChangedItems(reply) : items, draw.price, reply);
        // Created even if the screen has closed. Then this local handle is the only one, and its
        // end at the return of the lambda releases the prizes.
        const HeldBackPrizes heldBackPrizes = std::make_shared<PrizeHold>(items, [draw, reply] {
          draw.showPrizes
              ? draw.showPrizes(reply)
              : showPrizeList(draw.getWonItems(reply));  // `getWonItems` may return more now
        });
        // The alive check must come first: isRunning() may not be called on a deleted screen.
        if (screenAliveCheck.isAlive() && screen.isRunning())
          playDrawAnimation(reply, heldBackPrizes);
      },
      [onRefused = draw.onRefused](const Value&) {
        // The handler is optional, and calling an empty std::function would throw.
        if (onRefused) onRefused();
      });
}
