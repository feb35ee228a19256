/*
 * Answers most questions about purchases by reading the player record afresh at each call, so the
 * static methods keep nothing themselves and follow a change of the record at once. Only the timed
 * offers and the daily gifts are stored in the object; their setters replace them whole and then
 * send changed. The checks for the first charge, the half-month card and the discount packs build
 * on one another. refreshActiveIcon turns them into switches, so it has to run again after those
 * parts of the record change.
 */
#include "module/hall2/script/data/ShopData.h"

#include <algorithm>

#include "engine/file/Files.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GoodsGroup.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

const Value& playerField(const char* field) { return data().player.getPlayer()[field]; }

// Counters that purchases also increase, such as the VIP level. They aren't shown as items.
bool isCounter(int64_t growId) {
  constexpr int64_t counterIds[] = {
      -1,     Grow::CHARGE, Grow::VIP, Grow::VIP_CREDITS, Grow::DRAGON_LOTTERY_COUNT_ID,
      1001630};  // draws in an activity
  return std::ranges::find(counterIds, growId) != std::end(counterIds);
}

}  // namespace

Value ShopData::getShopListByGameId(int gameId) {
  const Value tabSettings = files().readJson("hall2/res/pay/tabs.json");
  const std::string gameKey = std::to_string(gameId);
  Value tabs = Value::list();
  // A game without its own entry uses the list under "0". The lists hold tab numbers that count
  // from 1, so number 3 takes the element at index 2.
  for (const Value& tabNumber :
       tabSettings["games"][tabSettings["games"].has(gameKey) ? gameKey : "0"])
    tabs.push(tabSettings["tabs"][tabNumber.toInt() - 1]);
  return tabs;
}

std::string ShopData::getShopInfo(int shopId) {
  return data().csv.getGameShopByShopId(shopId)["desc"].toText();
}

void ShopData::updataActive() const {
  cmd("active_shop_info", {{"versionTime", timedOffers_["versionTime"].toInt()}});
}

void ShopData::setShopActiveData(const Value& record) {
  timedOffers_ = record;
  changed();
}

bool ShopData::checkFirstChargeDoubleGoods(int shopId) const {
  return timedOffers_["firstChargeDouble"].contains(shopId);
}

int64_t ShopData::getItemLastTime(int growId) {
  if (growId == Grow::KELPORA_GROW_GUN1) return Permanent;  // all players own it
  if (!data().player.hasGrow(growId)) return NotOwned;
  const int64_t expiresAt = data().player.count(growId);
  // Permanent is a marker and not a time. Without this line the subtraction below would give 0,
  // and the item would look expired.
  if (expiresAt == Permanent) return Permanent;
  // With an expiry at 1000, a clock of 940 gives 60 and a clock of 1060 gives 0. Stopping at 0
  // keeps an expired item apart from the negative ItemTime values.
  return std::max<int64_t>(0, expiresAt - VQTimeUtil::getCurrentSecondInt());
}

bool ShopData::hasItem(int growId) {
  const int64_t secondsLeft = getItemLastTime(growId);
  // Permanent is negative, so it needs its own test; NotOwned and 0 fail both.
  return secondsLeft > 0 || secondsLeft == Permanent;
}

std::string ShopData::getTimeString(int growId) {
  const int64_t secondsLeft = getItemLastTime(growId);
  if (secondsLeft == Permanent) return "永久";
  if (secondsLeft == NotOwned) return "没有此商品";
  // Both markers must be handled before this line, which takes any value except 0 as time left. 0
  // means that the item is in the record but has expired.
  return secondsLeft ? "剩余" + timeText(secondsLeft, TimeStyle::Rough) : "未拥有";
}

bool ShopData::isFristPay() {
  // Id 100 is the one-yuan pack and doesn't use up the offer, but 101 does. State 1 of the
  // half-month card makes the result false whatever was bought.
  return playerField("firstGift")["currBuyShopId"].toInt() > 100 && !isHalfMonth();
}

bool ShopData::isOneYuan() { return playerField("firstGift")["currBuyShopId"] == 100; }

bool ShopData::isHalfMonth() { return playerField("firstGift")["halfMonthCarge"]["state"] == 1; }

const Value& ShopData::isCheckPaySale() {
  // The method returns a reference, so the null value must outlive the call. An empty list becomes
  // null too, which lets refreshActiveIcon use the result as a condition.
  static const Value none;
  const Value& packs = playerField("specialGifgBag");
  return packs.empty() ? none : packs;
}

Value ShopData::getSpeialGifgData(int pageType) {
  Value pagePacks = Value::list();
  for (const Value& pack : isCheckPaySale())
    if (pack["type"] == pageType) pagePacks.push(pack);
  return pagePacks;
}

bool ShopData::isFirstChargeDiscount() {
  return !isFristPay() && !isHalfMonth() && !playerField("firstGift")["firstGiftShop"].empty() &&
         data().switches.isOn("btnOneCharge");
}

void ShopData::refreshActiveIcon() {
  // While the half-month card is offered, isFristPay is false, so this button stays allowed
  // although isFirstChargeDiscount is false.
  data().switches.updateStateByKey("btnOneCharge", !isFristPay());
  data().switches.updateStateByKey("btnChargeDiscount", bool(isCheckPaySale()));
}

int64_t ShopData::getMonthCardEnd() { return playerField("monthCardInfo")["endTime"].toInt(); }

int64_t ShopData::getGoldWeekCardEnd() {
  return playerField("goldWeekCardInfo")["goldWeekCardEndTime"].toInt();
}

bool ShopData::isCheckMonthCard() { return getMonthCardEnd() > VQTimeUtil::getCurrentServerTime(); }

bool ShopData::isCheckGoldWeekCard() {
  return getGoldWeekCardEnd() > VQTimeUtil::getCurrentServerTime();
}

Value ShopData::getMonthCard() {
  // The first is the week card.
  return data().csv.getGameShopByGroupType(GoodsGroup::WeekAndMonthCards)[1];
}

bool ShopData::getMonthCardStatus() { return playerField("monthCardInfo")["dayStatus"].toBool(); }

void ShopData::setMonthCardStatus(bool canClaim) {
  data().player.setField("monthCardInfo", "dayStatus", canClaim);
}

bool ShopData::getWeekCardStatus() {
  return playerField("goldWeekCardInfo")["alreadyGetDayAward"].toBool();
}

void ShopData::setWeekCardStatus(bool isClaimed) {
  data().player.setField("goldWeekCardInfo", "alreadyGetDayAward", isClaimed);
}

void ShopData::updateMonthEndTime(const Value& goods) {
  if (goods.has("monthCardEndTime"))
    data().player.setField("monthCardInfo", "endTime", goods["monthCardEndTime"]);
}

void ShopData::setDayGiftState(const Value& gifts) {
  dayGifts_ = gifts;
  const auto canBuy = [](const Value& gift) { return !gift["todayBuy"].toBool(); };
  // One gift not yet bought today is enough for the red dot; an empty list clears it.
  redManager().updateRedState("btnDayGiftCharge", std::ranges::any_of(gifts, canBuy));
  changed();
}

Value ShopData::getResetItems(const Value& goods) {
  Value items = Value::list();
  // Goods that hold only counters give an empty list, and ShowAwardData::showView then skips the
  // reward list.
  for (const Value& item : itemsOf(goods))
    if (!isCounter(item["growId"].toInt())) items.push(item);
  return items;
}
