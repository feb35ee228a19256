#include "module/kelpora/script/views/wardrobe/WardrobePage.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Attributes.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/GoodsGroup.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/kelpora/script/room/Room.h"

namespace {

// The shop's row for it, or null if the shop doesn't sell it.
Value goodsOf(int growId) {
  for (const Value& row : data().csv.getGameShopByGroupType(GoodsGroup::Skins))
    if (CsvData::getShopInfoGrowId(row)["growId"] == growId) return row;
  return {};
}

std::string stateOf(const Wearable& thing, int worn) {
  const bool isForEver = ShopData::getItemLastTime(thing.growId) <= 0;
  if (thing.isOwned())
    return std::string(thing.growId == worn ? "已装备 " : "已拥有 ") + (isForEver ? "永久" : "");
  if (thing.unlockType == CannnonLockType::VIP)
    return data().csv.getItem(thing.growId)["source"].toText();
  return thing.unlockType == CannnonLockType::ACTIVITY ? "活动获取"
         : thing.unlockType == CannnonLockType::RANK   ? "排行榜获取"
                                                       : "商城购买";
}

}  // namespace

void WardrobePage::onCreate() {
  gun_ = &part("Node_gun").addChild(make<GunPreview>());
  chosen_ = int(arguments()["itemId"].toInt());
  if (!chosen_) chosen_ = worn();
  observe(data().player.changed, [this](int) { redraw_.soon(); });
  refresh();
}

// If the player hasn't chosen a skin, or if his has expired, he has the first one.
int WardrobePage::wornSkin() {
  const int skin = int(data().player.grow(Grow::KELPORA_CURRENT_GUN));
  return ShopData::hasItem(skin) ? skin : Grow::KELPORA_GROW_GUN1;
}

bool WardrobePage::runsProp() {
  const Room* room = Room::current();
  return room && room->ownSeat() && room->ownSeat()->runningProp;
}

std::vector<const Wearable*> WardrobePage::shown() const {
  const std::vector<const Wearable*> all = things();
  if (!arguments()["sold"].toBool()) return all;
  std::vector<const Wearable*> sold;  // in the shop's order
  for (const Value& row : data().csv.getGameShopByGroupType(GoodsGroup::Skins)) {
    const int64_t id = CsvData::getShopInfoGrowId(row)["growId"].toInt();
    const auto found = std::ranges::find(all, id, &Wearable::growId);
    if (found != all.end() && std::ranges::find(sold, *found) == sold.end()) sold.push_back(*found);
  }
  return sold;
}

void WardrobePage::refresh() {
  const auto all = shown();
  if (all.empty()) return;
  const auto found = std::ranges::find(all, chosen_, &Wearable::growId);
  const Wearable& thing = found == all.end() ? *all.front() : **found;
  chosen_ = thing.growId;
  fillGrid("ListView_cells", "Panel_cell", Value(std::vector<Value>(all.size())),
           [&](const Row& row, const Value&) { fill(row, *all[row.index]); });
  tryOn(*gun_, chosen_);
  showAttributes(Parts(part("Panel_info")), chosen_);
  showButtons(thing);
  more();
}

void WardrobePage::fill(const Row& row, const Wearable& thing) {
  row.part("Node_figure").addChild(figureOf(thing));
  row.setText("Text_name", thing.name, 150);
  const std::string state = stateOf(thing, worn());
  row.setText("Text_state", state, 150);
  if (ShopData::getItemLastTime(thing.growId) > 0)
    countdown(
        row.part<Label>("Text_state"), data().player.grow(thing.growId) * 1000,
        [this] { refresh(); },
        [state](int64_t left) { return state + timeText(left, TimeStyle::DaysOrClock); });
  row.setChosen(thing.growId == chosen_);
  row.click(SoundCue::Open, [this, id = thing.growId] {
    chosen_ = id;
    refresh();
  });
}

void WardrobePage::showButtons(const Wearable& thing) {
  const bool isOwned = thing.isOwned(), isWorn = isOwned && thing.growId == worn();
  const bool isForMembers = !isOwned && thing.unlockType == CannnonLockType::VIP;
  const bool isForSale = !isOwned && thing.unlockType < CannnonLockType::ACTIVITY &&
                         thing.unlockType != CannnonLockType::RANK;
  auto &use = part<Button>("Button_use"), &buy = part<Button>("Button_buy");
  use.setText(isForMembers             ? "升级会员"
              : isWorn && canTakeOff() ? "卸下"
              : isWorn                 ? "已装备"
              : isOwned                ? "装备"
              : isForSale              ? "购买"
                                       : stateOf(thing, 0));
  setEnabled("Button_use", isForMembers || isForSale || (isOwned && (!isWorn || canTakeOff())));
  click("Button_use", SoundCue::Open, [=, this, id = thing.growId] {
    if (isForMembers) return void(hall().open("showVip"));
    if (isForSale) return void(hall().open("showShop"));
    if (isWorn) return takeOff();
    if (ShopData::getItemLastTime(id) == 0) return newTip("已到期");
    wear(id);
  });
  // If the player owns it for a limited time, he can buy more time.
  const Value goods = goodsOf(thing.growId);
  const bool canBeBought = goods && ShopData::getItemLastTime(thing.growId) != ShopData::Permanent;
  buy.setVisible(canBeBought);
  std::string title = thing.name;
  if (canBeBought) {
    shopButton(buy, goods);
    const int64_t time = CsvData::getShopInfoGrowId(goods)["growValue"].toInt();
    title += "（商城：" + itemAmount(thing.growId, time) + "）";
  }
  setText("Text_title", title, 400);
  use.setVisible(isOwned || isForMembers || !canBeBought);
  use.setPositionX(canBeBought ? 105 : 205);
  buy.setPositionX(use.isVisible() ? 305 : 205);
}
