#include "module/hall2/script/data/ShopData.h"

#include <algorithm>

#include "engine/file/Files.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/GoodsGroup.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/managers/PayWayManager.h"
#include "module/hall2/script/utils/RedManager.h"
#include "module/public/script/utils/Amounts.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Cmd.h"

namespace {

const Value& player(const char* field) { return data().player.getPlayer()[field]; }

// Counters that purchases also increase, such as the VIP level. They aren't shown as items.
bool isCounter(int64_t growId) {
  constexpr int64_t counters[] = {
      -1,     Grow::CHARGE, Grow::VIP, Grow::VIP_CREDITS, Grow::DRAGON_LOTTERY_COUNT_ID,
      1001630};  // draws in an activity
  return std::ranges::find(counters, growId) != std::end(counters);
}

}  // namespace

void ShopData::payShopGoods(int shopId, const Value& happyPurchase) {
  if (shopId) payWayManager().initConfig(shopId, happyPurchase);
}

Value ShopData::getShopListByGameId(int gameId) {
  const Value all = files().readJson("hall2/res/pay/tabs.json");
  const std::string game = std::to_string(gameId);
  Value tabs = Value::list();
  for (const Value& type : all["games"][all["games"].has(game) ? game : "0"])
    tabs.push(all["tabs"][type.toInt() - 1]);
  return tabs;
}

std::string ShopData::getShopInfo(int shopId) {
  return data().csv.getGameShopByShopId(shopId)["desc"].toText();
}

void ShopData::updataActive() const {
  cmd("active_shop_info", {{"versionTime", active_["versionTime"].toInt()}});
}

void ShopData::setShopActiveData(const Value& record) {
  active_ = record;
  changed();
}

bool ShopData::checkFirstChargeDoubleGoods(int shopId) const {
  return active_["firstChargeDouble"].contains(shopId);
}

int64_t ShopData::getItemLastTime(int growId) {
  if (growId == Grow::KELPORA_GROW_GUN1) return Permanent;  // all players own it
  if (!data().player.hasGrow(growId)) return NotOwned;
  const int64_t expires = data().player.grow(growId);
  if (expires == Permanent) return Permanent;
  return std::max<int64_t>(0, expires - VQTimeUtil::getCurrentSecondInt());
}

bool ShopData::hasItem(int growId) {
  const int64_t left = getItemLastTime(growId);
  return left > 0 || left == Permanent;
}

std::string ShopData::getTimeString(int growId) {
  const int64_t left = getItemLastTime(growId);
  if (left == Permanent) return "永久";
  if (left == NotOwned) return "没有此商品";
  return left ? "剩余" + timeText(left, TimeStyle::Rough) : "未拥有";
}

bool ShopData::isFristPay() {
  return player("firstGift")["currBuyShopId"].toInt() > 100 && !isHalfMonth();
}

bool ShopData::isOneYuan() { return player("firstGift")["currBuyShopId"] == 100; }

bool ShopData::isHalfMonth() { return player("firstGift")["halfMonthCarge"]["state"] == 1; }

const Value& ShopData::isCheckPaySale() {
  static const Value none;
  const Value& packs = player("specialGifgBag");
  return packs.empty() ? none : packs;
}

Value ShopData::getSpeialGifgData(int type) {
  Value page = Value::list();
  for (const Value& pack : isCheckPaySale())
    if (pack["type"] == type) page.push(pack);
  return page;
}

bool ShopData::isFirstChargeDiscount() {
  return !isFristPay() && !isHalfMonth() && !player("firstGift")["firstGiftShop"].empty() &&
         data().switches.isOn("btnOneCharge");
}

void ShopData::refreshActiveIcon() {
  data().switches.updateStateByKey("btnOneCharge", !isFristPay());
  data().switches.updateStateByKey("btnChargeDiscount", bool(isCheckPaySale()));
}

int64_t ShopData::getMonthCardEnd() { return player("monthCardInfo")["endTime"].toInt(); }

int64_t ShopData::getGoldWeekCardEnd() {
  return player("goldWeekCardInfo")["goldWeekCardEndTime"].toInt();
}

bool ShopData::isCheckMonthCard() { return getMonthCardEnd() > VQTimeUtil::getCurrentServerTime(); }

bool ShopData::isCheckGoldWeekCard() {
  return getGoldWeekCardEnd() > VQTimeUtil::getCurrentServerTime();
}

Value ShopData::getMonthCard() {
  return data().csv.getGameShopByGroupType(GoodsGroup::Cards)[1];  // the first is the week card
}

bool ShopData::getMonthCardStatus() { return player("monthCardInfo")["dayStatus"].toBool(); }

void ShopData::setMonthCardStatus(bool status) {
  data().player.setField("monthCardInfo", "dayStatus", status);
}

bool ShopData::getWeekCardStatus() {
  return player("goldWeekCardInfo")["alreadyGetDayAward"].toBool();
}

void ShopData::setWeekCardStatus(bool status) {
  data().player.setField("goldWeekCardInfo", "alreadyGetDayAward", status);
}

void ShopData::updateMonthEndTime(const Value& award) {
  if (award.has("monthCardEndTime"))
    data().player.setField("monthCardInfo", "endTime", award["monthCardEndTime"]);
}

void ShopData::setDayGiftState(const Value& gifts) {
  dayGifts_ = gifts;
  const auto isLeft = [](const Value& gift) { return !gift["todayBuy"].toBool(); };
  redManager().updateRedState("btnDayGiftCharge", std::ranges::any_of(gifts, isLeft));
  changed();
}

Value ShopData::getResetItems(const Value& award) {
  Value items = Value::list();
  for (const Value& item : itemsOf(award))
    if (!isCounter(item["growId"].toInt())) items.push(item);
  return items;
}
