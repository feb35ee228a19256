/*
 * Draws a grid of wearable items, tries the chosen one on the gun preview and sets up the buttons
 * for it. All drawing goes through refresh(): a click in the grid, a change in the player's data
 * and the end of a countdown lead there. It settles which item chosenId_ stands for and then hands
 * that item to the preview, the attributes and the buttons. Subclasses decide which items there
 * are and how one is put on or taken off.
 */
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

// For an item owned for a limited time the text ends with the space, as in "已拥有 ", and fill() puts
// the time left behind it.
std::string stateOf(const Wearable& item, int equippedId) {
  const bool isPermanent = ShopData::getItemLastTime(item.growId) <= 0;
  if (item.isOwned())
    return std::string(item.growId == equippedId ? "已装备 " : "已拥有 ") +
           (isPermanent ? "永久" : "");
  if (item.unlockType == CannnonLockType::VIP)
    return data().csv.getItem(item.growId)["source"].toText();
  return item.unlockType == CannnonLockType::ACTIVITY ? "活动获取"
         : item.unlockType == CannnonLockType::RANK   ? "排行榜获取"
                                                      : "商城购买";
}

}  // namespace

void WardrobePage::onCreate() {
  // The preview must exist before refresh(), which dereferences gun_ to try the item on.
  gun_ = &part("Node_gun").addChild(make<GunPreview>());
  chosenId_ = int(arguments()["itemId"].toInt());
  // An itemId of 0 means that the opener named no item, so the page starts with the equipped one.
  if (!chosenId_) chosenId_ = equippedId();
  observe(data().player.changed, [this](int) { redraw_.soon(); });
  refresh();
}

// If the player hasn't chosen a skin, or if his has expired, he has the first one.
int WardrobePage::equippedSkin() {
  const int skin = int(data().player.grow(Grow::KELPORA_CURRENT_GUN));
  return ShopData::hasItem(skin) ? skin : Grow::KELPORA_GROW_GUN1;
}

bool WardrobePage::isPropActive() {
  const Room* room = Room::current();
  return room && room->ownSeat() && room->ownSeat()->runningProp;
}

std::vector<const Wearable*> WardrobePage::shownItems() const {
  const std::vector<const Wearable*> items = allItems();
  if (!arguments()["sold"].toBool()) return items;
  std::vector<const Wearable*> soldItems;  // in the shop's order
  for (const Value& row : data().csv.getGameShopByGroupType(GoodsGroup::Skins)) {
    const int64_t id = CsvData::getShopInfoGrowId(row)["growId"].toInt();
    const auto found = std::ranges::find(items, id, &Wearable::growId);
    // The shop can have several rows for one item, but the item is listed once, at its first row.
    // Shop rows for 7, 9, 7 and items 9, 7, 5 give 7, 9.
    if (found != items.end() && std::ranges::find(soldItems, *found) == soldItems.end())
      soldItems.push_back(*found);
  }
  return soldItems;
}

void WardrobePage::refresh() {
  const auto items = shownItems();
  if (items.empty()) return;
  const auto found = std::ranges::find(items, chosenId_, &Wearable::growId);
  // The chosen item may not be among the shown ones. The first item then takes its place, and
  // chosenId_ follows so that grid, preview and buttons agree.
  const Wearable& item = found == items.end() ? *items.front() : **found;
  chosenId_ = item.growId;
  // The values are empty because only their number matters: row.index picks the item.
  fillGrid("ListView_cells", "Panel_cell", Value(std::vector<Value>(items.size())),
           [&](const Row& row, const Value&) { fill(row, *items[row.index]); });
  tryOn(*gun_, chosenId_);
  showAttributes(Parts(part("Panel_info")), chosenId_);
  showButtons(item);
  showMore();
}

void WardrobePage::fill(const Row& row, const Wearable& item) {
  row.part("Node_figure").addChild(figureOf(item));
  row.setText("Text_name", item.name, 150);
  const std::string state = stateOf(item, equippedId());
  row.setText("Text_state", state, 150);
  if (ShopData::getItemLastTime(item.growId) > 0)
    showCountdown(
        row.part<Label>("Text_state"), data().player.grow(item.growId) * 1000,
        [this] { refresh(); },
        [state](int64_t secondsLeft) {
          // The countdown replaces the whole text, so it needs its own copy of the state to put in
          // front of the time.
          return state + timeText(secondsLeft, TimeStyle::DaysOrClock);
        });
  row.setChosen(item.growId == chosenId_);
  row.click(SoundCue::Open, [this, id = item.growId] {
    chosenId_ = id;
    refresh();
  });
}

void WardrobePage::showButtons(const Wearable& item) {
  const bool isOwned = item.isOwned(), isEquipped = isOwned && item.growId == equippedId();
  const bool isForMembers = !isOwned && item.unlockType == CannnonLockType::VIP;
  const bool isForSale = !isOwned && item.unlockType < CannnonLockType::ACTIVITY &&
                         item.unlockType != CannnonLockType::RANK;
  auto &use = part<Button>("Button_use"), &buy = part<Button>("Button_buy");
  use.setText(isForMembers                 ? "升级会员"
              : isEquipped && canTakeOff() ? "卸下"
              : isEquipped                 ? "已装备"
              : isOwned                    ? "装备"
              : isForSale                  ? "购买"
                                           : stateOf(item, 0));
  // Of the owned items, only an equipped one that can't be taken off disables the button. That is
  // also why the click below can call takeOff() without asking canTakeOff().
  setEnabled("Button_use", isForMembers || isForSale || (isOwned && (!isEquipped || canTakeOff())));
  click("Button_use", SoundCue::Open, [=, this, id = item.growId] {
    if (isForMembers) return void(hall().open("showVip"));
    if (isForSale) return void(hall().open("showShop"));
    if (isEquipped) return takeOff();
    // The time is read at the click, since the item can run out after the button was set up.
    if (ShopData::getItemLastTime(id) == 0) return newTip("已到期");
    equip(id);
  });
  // If the player owns it for a limited time, he can buy more time.
  const Value goods = goodsOf(item.growId);
  const bool canBeBought = goods && ShopData::getItemLastTime(item.growId) != ShopData::Permanent;
  buy.setVisible(canBeBought);
  std::string title = item.name;
  if (canBeBought) {
    setGoodsButton(buy, goods);
    const int64_t time = CsvData::getShopInfoGrowId(goods)["growValue"].toInt();
    title += "（商城：" + itemAmount(item.growId, time) + "）";
  }
  setText("Text_title", title, 400);
  // The use button gives way only when the item can be bought, is not owned and is not for
  // members. Its own "购买" therefore shows only if goodsOf() found no row.
  use.setVisible(isOwned || isForMembers || !canBeBought);
  // Two visible buttons stand at 105 and 305. A single one stands at 205, midway between them.
  use.setPositionX(canBeBought ? 105 : 205);
  buy.setPositionX(use.isVisible() ? 305 : 205);
}
