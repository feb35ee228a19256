/*
 * Delivers goods in two stages. The items are added to the player at once, but the changes that
 * depend on the group of the goods wait until the reward window has closed. That group selects
 * names from a JSON file, and a table maps each name to one of the small functions below, which
 * edit the player record, flip switches or ask the server again. A delayed signal then tells
 * listeners that the purchase has been applied.
 */
#include "module/hall2/script/managers/ShowAwardData.h"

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

void saveFirstPurchase(const Value& goods) {
  data().player.setField("firstGift", "currBuyShopId", goods["shopId"]);
}

void markHalfMonthCardBought(const Value&) {
  // Changes a copy and writes it back whole, so the card's other fields are kept.
  Value card = data().player.getPlayer()["firstGift"]["halfMonthCarge"];
  card.set("state", 2);
  data().player.setField("firstGift", "halfMonthCarge", card);
}

// Builds a new list instead of changing the old one. If packs with the counts 1 and 3 are left and
// the first is bought, its count falls to 0 and only the second stays.
void decreasePackCount(const Value& goods) {
  Value remainingPacks = Value::list();
  for (Value pack : data().shop.isCheckPaySale()) {
    if (pack["shopId"] == goods["shopId"]) {
      pack.set("count", pack["count"].toInt() - 1);
      if (pack["count"].toInt() <= 0) continue;
    }
    remainingPacks.push(pack);
  }
  data().player.setPlayer({{"specialGifgBag", remainingPacks}});
}

void endGunGift(const Value&) {
  data().player.setPlayer({{"gunGiftbag", {}}});
  data().switches.updateStateByKey("btnBatteryGift", false);
}

// The one-yuan pack is in the same group, but has nothing to do with the month card.
void updateMonthCardAndRedPacket(const Value& goods) {
  if (goods["shopId"] == 100) return;
  cmd("hall_month_card_search");
  const bool isRedPacketEmpty = data().player.count(Grow::RED_PACKET) == 0;
  // With no red packets left, the button goes at an expiredDay of 8 but stays at 9.
  if (isRedPacketEmpty && data().player.getPlayer()["redPacket"]["expiredDay"].toInt() <= 8)
    data().switches.updateStateByKey("btnRed", false);
}

void requestTimedOffers(const Value&) { data().shop.updataActive(); }

}  // namespace

void ShowAwardData::showView(const Value& goods, std::function<void()> onClosed) {
  data().shop.updateMonthEndTime(goods);
  const Value items = data().shop.getResetItems(goods);
  if (items.empty()) return saveToPlayerInfo(goods);  // such as a card without other items
  // Added before the window opens, so the items don't depend on when the player closes it.
  data().player.addItems(items);
  hall().show_RewardList(items, this, [this, goods, onClosed = std::move(onClosed)] {
    if (onClosed) onClosed();
    saveToPlayerInfo(goods);
  });
}

void ShowAwardData::saveToPlayerInfo(const Value& goods) {
  // The keys must match the names in goods.json: at() throws std::out_of_range for a name that
  // isn't here.
  static const std::map<std::string, void (*)(const Value&)> updateFunctions{
      {"fristPay", saveFirstPurchase},
      {"halfMonth", markHalfMonthCardBought},
      {"specialPaySale", decreasePackCount},
      {"gunGiftIsBuy", endGunGift},
      {"monthCardBuy", updateMonthCardAndRedPacket},
      {"shopBuyCurrency", requestTimedOffers}};
  // Goods without a shopId weren't bought, so they change nothing more.
  if (!goods.has("shopId")) return;
  const int goodsGroup = data().csv.getGroupTypeByShopId(int(goods["shopId"].toInt()));
  if (!goodsGroup) return;
  const Value rules = files().readJson("hall2/res/pay/goods.json");
  // JSON keys are text, so group 12 is looked up as "12".
  for (const Value& functionName : rules["groups"][std::to_string(goodsGroup)])
    updateFunctions.at(functionName.toText())(goods);
  data().shop.refreshActiveIcon();
  announcePurchaseSoon(goodsGroup);
}

// Waits a little, until the server's own messages about the purchase have arrived too.
void ShowAwardData::announcePurchaseSoon(int goodsGroup) {
  scheduler().after(this, 0.1, [this, goodsGroup] { purchaseApplied(goodsGroup); });
}

// Only the first entry of growList decides, and other kinds of items are ignored.
void ShowAwardData::setEcaMsg(const Value& notice) {
  const int64_t firstGrowId = notice["growList"][0]["growId"].toInt();
  if (firstGrowId == Grow::DDZ_SCENE) announcePurchaseSoon(GoodsGroup::CardGameScenes);
  if (firstGrowId == Grow::DDZ_ROLE) announcePurchaseSoon(GoodsGroup::CardGameRoles);
}
