// The player's items for the current game, and some that he can buy. A tap opens what he can do
// with an item.
#include "module/game/controller/MainController.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/views/items/PropOffer.h"

namespace {

// Money, what the player can wear, and mere counters are shown on other screens.
bool isShownElsewhere(const Value& item) {
  using enum ItemKind;
  constexpr ItemKind kHiddenKinds[] = {Currency,    Cannon, Title,   TopicCoin, DayPoints,
                                       Achievement, Wing,   Mahjong, HeadFrame, Coupon};
  const int itemId = int(item["id"].toInt());
  return std::ranges::find(kHiddenKinds, data().csv.getKind(itemId)) != std::end(kHiddenKinds) ||
         itemId == Grow::Monkey_Ling || itemId == Grow::MONTH_CARD;
}

class Backpack : public ViewBase {
 public:
  Backpack() : ViewBase("hall2/res/Personal/Backpack.csb") {}

 protected:
  void onCreate() override {
    observe(data().player.changed, [this](int) {
      if (std::exchange(isRefreshScheduled_, true)) return;  // refresh once if several change
      performWithDelay([this] { refresh(); }, 0);
    });
    refresh();
  }

 private:
  void refresh() {
    isRefreshScheduled_ = false;
    Value items = Value::list();
    if (GamesData::isFishing())
      items.push({{"growId", kLevelGiftId}, {"value", 1}, {"name", "等级礼包"}});
    addCoupons(items);
    addItems(items);
    fillGrid("ListView_items", "Panel_cell", items,
             [this](const Row& row, const Value& item) { fillCell(row, item); });
  }

  void addCoupons(Value& items) {
    for (const Value& coupon : data().player.getPlayer()["limitPlusCouponInfo"])
      if (coupon["expiredTime"].toInt() > VQTimeUtil::getCurrentSecondInt() &&
          data().csv.getItem(int(coupon["couponId"].toInt())))
        items.push({{"growId", coupon["couponId"]}, {"value", 1}, {"ends", coupon["expiredTime"]}});
    // When the next coupon expires, refreshes the list and closes the window of an item, which may
    // show this coupon. The label is hidden.
    if (const auto secondsToExpiry = OfferData::secondsToNextCouponExpiry())
      showCountdown(part<Label>("Text_change"),
                    VQTimeUtil::getCurrentServerTime() + (*secondsToExpiry + 1) * 1000, [this] {
                      hall().removeView("ItemView");
                      refresh();
                    });
  }

  static void addItems(Value& items) {
    std::vector<Value> sortedItems;
    for (const auto& [itemId, item] : data().csv.table("item")) sortedItems.push_back(item);
    std::ranges::stable_sort(sortedItems, {},
                             [](const Value& item) { return item["rank"].toInt(); });
    const int gameId = mainController().curGameId;
    for (const Value& item : sortedItems) {
      const int itemId = int(item["id"].toInt());
      const int64_t itemGameId = item["belong"].toInt(), amount = data().player.count(itemId);
      const bool canBeBought =
          item["sale"] == 1 && itemGameId == GamesData::kFishingId && gameId == itemGameId;
      if ((itemGameId == 0 || itemGameId == gameId) && !isShownElsewhere(item) &&
          (amount != 0 || canBeBought))
        items.push({{"growId", itemId}, {"value", amount}});
    }
  }

  void fillCell(const Row& row, const Value& item) {
    const int itemId = int(item["growId"].toInt());
    showItem(row, item);
    row.setText("Text_count", countText(item), row.node.getContentSize().width);
    row.part("Image_icon").setTouchEnabled(false);
    if (item.has("name")) row.setText("Text_name", item["name"]);
    const bool isMissing = item["value"].toInt() == 0;
    row.setText("Text_left", isMissing ? "立即购买" : "");
    if (item.has("ends"))
      showCountdown(row.part<Label>("Text_left"), item["ends"].toInt() * 1000, {},
                    [](int64_t secondsLeft) { return timeText(secondsLeft, TimeStyle::TwoUnits); });
    row.click(SoundCue::Open, [this, itemId, isMissing] {
      const Value goods = isMissing ? findPropOffer(itemId) : Value();
      if (goods) return askToBuyProp(*this, goods);
      hall().open("showItemView1", {{"itemId", itemId}});
    });
  }

  // Roles and scenes of the card game show the remaining time, other items the count. Coupons show
  // their time in another label.
  static std::string countText(const Value& item) {
    constexpr AmountStyle kAmountStyle{1'000'000, 2, "万", "亿"};
    if (item.has("ends")) return "";
    const int itemId = int(item["growId"].toInt());
    const ItemKind kind = data().csv.getKind(itemId);
    if (kind == ItemKind::CardGameRole || kind == ItemKind::CardGameScene)
      return ShopData::getTimeString(itemId);
    return "x" + amountText(item["value"].toInt(), kAmountStyle);
  }

  bool isRefreshScheduled_ = false;
};

}  // namespace

REGISTER_VIEW(Backpack);
