/*
 * Draws a page on which the grid, the gun preview, the attributes and the buttons all follow one
 * chosen item. Everything goes through refresh(): a tap on a cell, a change in the player's counts
 * and the end of a countdown lead there. The derived page supplies the items, the equipped id and
 * the actions. In the shop the cells stand for offers and not for items, so the choice consists of
 * an item id and a shop id.
 */
#include "module/kelpora/script/guns/wardrobe/WardrobePage.h"

#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Attributes.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/GoodsGroup.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/kelpora/script/room/Room.h"

namespace {

// The shop's row for it, or null if the shop doesn't sell it.
Value goodsOf(int growId) {
  // If several offers sell the same item, the first one in the table is taken.
  for (const Value& goods : data().csv.getGameShopByGroupType(GoodsGroup::Skins))
    if (CsvData::getShopInfoGrowId(goods)["growId"] == growId) return goods;
  return {};
}

// For an item owned for a limited time the text ends in a space, so that fillCell() can append the
// time left. Items not owned get a text on how to obtain them.
std::string stateText(const Wearable& item, int equippedId) {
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
  // Must exist before the first refresh(), which dresses it in the chosen item.
  gunPreview_ = &part("Node_gun").addChild(make<GunPreview>());
  // An item named by the caller goes before the equipped one. If neither exists, the id stays 0
  // and refresh() falls back to the first cell.
  chosenId_ = int(arguments()["itemId"].toInt());
  if (!chosenId_) chosenId_ = equippedId();
  observe(data().player.changed, [this](int) { redraw_.schedule(); });
  refresh();
}

// If the player hasn't chosen a skin, or if his has expired, he has the first one.
int WardrobePage::equippedSkinId() {
  const int skinId = int(data().player.count(Grow::KELPORA_CURRENT_GUN));
  return ShopData::hasItem(skinId) ? skinId : Grow::KELPORA_GROW_GUN1;
}

bool WardrobePage::isPropActive() {
  // There may be no current room, or no own seat in it. Then no prop counts as active and changes
  // are allowed.
  const Room* room = Room::current();
  return room && room->ownSeat() && room->ownSeat()->runningPropId;
}

std::vector<WardrobePage::ShownItem> WardrobePage::shownItems() const {
  const std::vector<const Wearable*> items = allItems();
  std::vector<ShownItem> shownItems;
  if (!isInShop()) {
    for (const Wearable* item : items) shownItems.push_back({item, goodsOf(item->growId)});
    return shownItems;
  }
  // Going through the offers and not the items gives the shop's order and one cell per offer.
  // Offers for items that this page doesn't list are dropped.
  for (const Value& goods : data().csv.getGameShopByGroupType(GoodsGroup::Skins)) {
    const int64_t id = CsvData::getShopInfoGrowId(goods)["growId"].toInt();
    const auto found = std::ranges::find(items, id, &Wearable::growId);
    if (found != items.end()) shownItems.push_back({*found, goods});
  }
  return shownItems;
}

bool WardrobePage::isChosen(const ShownItem& shownItem) const {
  // Without a shop id each offer of the item matches, and the search in refresh() takes the first.
  // Once an offer has been chosen, its shop id tells it from others for the same item.
  return shownItem.item->growId == chosenId_ &&
         (chosenShopId_.isNull() || shownItem.offer["shopId"] == chosenShopId_);
}

void WardrobePage::refresh() {
  const auto items = shownItems();
  if (items.empty()) return;
  const auto found =
      std::ranges::find_if(items, [this](const ShownItem& shown) { return isChosen(shown); });
  // An id that isn't on this page, or 0, falls back to the first cell.
  const ShownItem& chosen = found == items.end() ? items.front() : *found;
  const Wearable& item = *chosen.item;
  // The fallback is written back before the cells are filled, since each cell asks isChosen()
  // whether to mark itself.
  chosenId_ = item.growId;
  chosenShopId_ = chosen.offer["shopId"];
  // The blank values only tell the grid how many cells it needs. The contents come from the list
  // by row index.
  fillGrid("ListView_cells", "Panel_cell", Value(std::vector<Value>(items.size())),
           [&](const Row& row, const Value&) { fillCell(row, items[row.index]); });
  // A new item has moved to the front. In the shop it stays where it is.
  if (item.isOwned() && chosenId_ == missingId_ && !isInShop())
    part<ListView>("ListView_cells").jumpToPercent(0);
  // Updated only after the comparison above, which needs the old value to notice that the chosen
  // item was missing at the last refresh and is owned now.
  missingId_ = item.isOwned() ? 0 : chosenId_;
  tryOn(*gunPreview_, chosenId_);
  showAttributes(Parts(part("Panel_info")), chosenId_);
  showButtons(item, chosen.offer);
  showDetails();
}

void WardrobePage::fillCell(const Row& row, const ShownItem& shownItem) {
  const Wearable& item = *shownItem.item;
  row.part("Node_figure").addChild(figureOf(item));
  row.setText("Text_name", item.name, 150);
  // Serves for the first text and for each step of the countdown, so both look alike. At zero or
  // below only the state remains.
  const auto stateWithTime = [state = stateText(item, equippedId())](int64_t secondsLeft) {
    return secondsLeft > 0 ? state + timeText(secondsLeft, TimeStyle::DaysOrClock) : state;
  };
  const int64_t secondsLeft = ShopData::getItemLastTime(item.growId);
  row.setText("Text_state", stateWithTime(secondsLeft), 150);
  // The count of a timed item is the time when it expires, in seconds.
  if (secondsLeft > 0)
    showCountdown(
        row.part<Label>("Text_state"), data().player.count(item.growId) * 1000,
        [this] { refresh(); }, stateWithTime);
  row.setChosen(isChosen(shownItem));
  // Id and shop id are copied, because the list of shown items is local to refresh() and gone by
  // the time of a tap.
  row.click(SoundCue::Open, [this, id = item.growId, shopId = shownItem.offer["shopId"]] {
    chosenId_ = id;
    chosenShopId_ = shopId;
    refresh();
  });
}

void WardrobePage::showButtons(const Wearable& item, const Value& goods) {
  // An item that isn't owned never counts as equipped, whatever id the page reports.
  const bool isOwned = item.isOwned(), isEquipped = isOwned && item.growId == equippedId();
  const bool isForVips = !isOwned && item.unlockType == CannnonLockType::VIP;
  // This can hold together with isForVips, depending on the order of the enum. Text and click both
  // test isForVips first, so such an item leads to the membership.
  const bool isForSale = !isOwned && item.unlockType < CannnonLockType::ACTIVITY &&
                         item.unlockType != CannnonLockType::RANK;
  auto &useButton = part<Button>("Button_use"), &buyButton = part<Button>("Button_buy");
  useButton.setText(isForVips                    ? "升级会员"
                    : isEquipped && canTakeOff() ? "卸下"
                    : isOwned                    ? "装备"
                    : isForSale                  ? "购买"
                                                 : stateText(item, 0));
  // Disabled if there is nothing to do: for an equipped item that can't be taken off, and for one
  // that comes only from an activity or a ranking.
  setEnabled("Button_use", isForVips || isForSale || (isOwned && (!isEquipped || canTakeOff())));
  click("Button_use", SoundCue::Open, [=, this, id = item.growId] {
    if (isForVips) return void(hall().open("showVip"));
    if (isForSale) return void(hall().open("showShop"));
    if (isEquipped) return takeOff();
    // The item may have expired between the drawing of the button and the tap, so the time left is
    // read again here.
    if (ShopData::getItemLastTime(id) == 0)
      return newTip(data().csv.getKind(id) == ItemKind::Wing ? "翅膀已到期" : "炮台已到期");
    equip(id);
  });
  // If the player owns it for a limited time, he can buy more time.
  const bool isBuyButtonShown =
      goods && ShopData::getItemLastTime(item.growId) != ShopData::Permanent;
  buyButton.setVisible(isBuyButtonShown);
  std::string heading = item.name;
  if (isBuyButtonShown) {
    setGoodsButton(buyButton, goods);
    // The amount is that of this offer, so the heading tells apart several offers for one item.
    const int64_t amountForSale = CsvData::getShopInfoGrowId(goods)["growValue"].toInt();
    heading += "（商城：" + itemAmountText(item.growId, amountForSale) + "）";
  }
  setText("Text_title", heading, 400);
  // For an item that isn't owned but has an offer, the buy button alone is enough and stands in
  // the middle at 205, unless the item is for VIPs. An item owned for a limited time with an offer
  // shows both, at 105 and 305. One owned for ever shows only the use button, at 205.
  useButton.setVisible(isOwned || isForVips || !isBuyButtonShown);
  useButton.setPositionX(isBuyButtonShown ? 105 : 205);
  buyButton.setPositionX(useButton.isVisible() ? 305 : 205);
}
