/*
 * Takes received goods through a fixed order: the month card's end is updated, the items are
 * counted and shown, and the purchase is filed when the reward list closes, or at once if there is
 * nothing to show. Filing looks up the group of the goods and runs the steps that goods.json names
 * for it; these change the player record, set switches or send requests. A delayed signal with the
 * group ends the process. setEcaMsg joins only at that last stage.
 */
#include "module/hall2/script/data/ShowAwardData.h"

#include <map>

#include "engine/core/Scheduler.h"
#include "engine/file/Files.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GoodsGroup.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/sdk/pb/Cmd.h"

namespace {

void fristPay(const Value& goods) {
  data().player.setField("firstGift", "currBuyShopId", goods["shopId"]);
}

void halfMonth(const Value&) {
  Value card = data().player.getPlayer()["firstGift"]["halfMonthCarge"];
  // State 2 ends the offer, because ShopData::isHalfMonth accepts only 1.
  card.set("state", 2);
  data().player.setField("firstGift", "halfMonthCarge", card);
}

void specialPaySale(const Value& goods) {
  Value remainingPacks = Value::list();
  for (Value pack : data().shop.isCheckPaySale()) {
    if (pack["shopId"] == goods["shopId"]) {
      pack.set("count", pack["count"].toInt() - 1);
      // A pack with count 2 stays with count 1, and one with count 1 is left out. When the last
      // pack goes, the list is empty and refreshActiveIcon switches the discount button off.
      if (pack["count"].toInt() <= 0) continue;
    }
    remainingPacks.push(pack);
  }
  data().player.setPlayer({{"specialGifgBag", remainingPacks}});
}

void gunGiftIsBuy(const Value&) {
  data().player.setPlayer({{"gunGiftbag", {}}});
  data().switches.updateStateByKey("btnBatteryGift", false);
}

// The one-yuan pack is in the same group, but has nothing to do with the month card.
void monthCardBuy(const Value& goods) {
  if (goods["shopId"] == 100) return;
  cmd("hall_month_card_search");
  const bool isPacketEmpty = data().player.grow(Grow::RED_PACKET) == 0;
  if (isPacketEmpty && data().player.getPlayer()["redPacket"]["expiredDay"].toInt() <= 8)
    data().switches.updateStateByKey("btnRed", false);
}

void shopBuyCurrency(const Value&) { data().shop.updataActive(); }

}  // namespace

void ShowAwardData::showView(const Value& goods, std::function<void()> onClosed) {
  // This comes before the early return below, so that a card without other items is extended too.
  data().shop.updateMonthEndTime(goods);
  const Value items = data().shop.getResetItems(goods);
  if (items.empty()) return saveToPlayerInfo(goods);  // such as a card without other items
  data().player.addItems(items);
  // The goods are captured by value because the list closes after this method has returned.
  // onClosed runs before the filing, so it still sees the offers as they were before the purchase.
  hall().show_RewardList(items, this, [this, goods, onClosed = std::move(onClosed)] {
    if (onClosed) onClosed();
    saveToPlayerInfo(goods);
  });
}

void ShowAwardData::saveToPlayerInfo(const Value& goods) {
  static const std::map<std::string, void (*)(const Value&)> steps{
      {"fristPay", fristPay},
      {"halfMonth", halfMonth},
      {"specialPaySale", specialPaySale},
      {"gunGiftIsBuy", gunGiftIsBuy},
      {"monthCardBuy", monthCardBuy},
      {"shopBuyCurrency", shopBuyCurrency}};
  if (!goods.has("shopId")) return;
  const int group = data().csv.getGroupTypeByShopId(int(goods["shopId"].toInt()));
  if (!group) return;
  const Value rules = files().readJson("hall2/res/pay/goods.json");
  // The steps run in the order of the file. A name that isn't in the map makes at() throw, so a
  // new step needs an entry in both places.
  for (const Value& step : rules["groups"][std::to_string(group)]) steps.at(step.toText())(goods);
  // This reads the fields that the steps have just changed, so it must follow them.
  data().shop.refreshActiveIcon();
  announce(group);
}

// Waits a little, until the server's own messages about the purchase have arrived too.
void ShowAwardData::announce(int group) {
  scheduler().after(this, 0.1, [this, group] { purchaseSaved(group); });
}

void ShowAwardData::setEcaMsg(const Value& notice) {
  // Only the first entry of the list decides; a role or scene further back announces nothing.
  const int64_t firstId = notice["growList"][0]["growId"].toInt();
  if (firstId == Grow::DDZ_SCENE) announce(GoodsGroup::CardScenes);
  if (firstId == Grow::DDZ_ROLE) announce(GoodsGroup::CardRoles);
}
