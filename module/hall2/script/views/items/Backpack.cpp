// The player's items for the current game, and some that he can buy. A tap opens what he can do
// with an item.
#include "module/game/controller/MainController.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/kit.h"

namespace {

// Money, what the player can wear, and mere counters are shown on other screens.
bool isElsewhere(const Value& item) {
  using enum ItemKind;
  constexpr ItemKind kKinds[] = {Currency,    Cannon, Title,   TopicCoin, DayPoints,
                                 Achievement, Wing,   Mahjong, HeadFrame, Coupon};
  const int id = int(item["id"].toInt());
  return std::ranges::find(kKinds, data().csv.getKind(id)) != std::end(kKinds) ||
         id == Grow::Monkey_Ling;
}

class Backpack : public ViewBase {
 public:
  Backpack() : ViewBase("hall2/res/Personal/Backpack.csb") {}

 protected:
  void onCreate() override {
    observe(data().player.changed, [this](int) {
      if (std::exchange(isStale_, true)) return;  // refresh once if several change
      performWithDelay([this] { refresh(); }, 0);
    });
    refresh();
  }

 private:
  void refresh() {
    isStale_ = false;
    Value items = Value::list();
    if (GamesData::isFishing())
      items.push({{"growId", kLevelGift}, {"value", 1}, {"name", "等级礼包"}});
    addCoupons(items);
    addItems(items);
    fillGrid("ListView_items", "Panel_cell", items, fill);
  }

  void addCoupons(Value& items) {
    for (const Value& coupon : data().player.getPlayer()["limitPlusCouponInfo"])
      if (coupon["expiredTime"].toInt() > VQTimeUtil::getCurrentSecondInt() &&
          data().csv.getItem(int(coupon["couponId"].toInt())))
        items.push({{"growId", coupon["couponId"]}, {"value", 1}, {"ends", coupon["expiredTime"]}});
    // Refreshes the list when the next coupon expires. The label is hidden.
    if (const auto next = OfferData::nextCouponExpiry())
      countdown(part<Label>("Text_change"), VQTimeUtil::getCurrentServerTime() + (*next + 1) * 1000,
                [this] { refresh(); });
  }

  static void addItems(Value& items) {
    std::vector<Value> known;
    for (const auto& [id, item] : data().csv.table("item")) known.push_back(item);
    std::ranges::stable_sort(known, {}, [](const Value& item) { return item["rank"].toInt(); });
    const int game = mainController().curGameId;
    for (const Value& item : known) {
      const int id = int(item["id"].toInt());
      const int64_t owner = item["belong"].toInt(), count = data().player.grow(id);
      const bool canBeBought = item["sale"] == 1 && owner == GamesData::kFishing && game == owner;
      if ((owner == 0 || owner == game) && !isElsewhere(item) && (count != 0 || canBeBought))
        items.push({{"growId", id}, {"value", count}});
    }
  }

  static void fill(const Row& row, const Value& item) {
    const int id = int(item["growId"].toInt());
    showItem(row, item);
    row.setText("Text_count", countText(item), row.node.getContentSize().width);
    row.part("Image_icon").setTouchEnabled(false);
    if (item.has("name")) row.setText("Text_name", item["name"]);
    const bool isMissing = item["value"].toInt() == 0;
    row.setText("Text_left", isMissing ? "立即购买" : "");
    if (item.has("ends"))
      countdown(row.part<Label>("Text_left"), item["ends"].toInt() * 1000, {},
                [](int64_t left) { return timeText(left, TimeStyle::Rough); });
    row.click(SoundCue::Open, [id, isMissing] {
      hall().open("showItemView1", {{"itemId", id}, {"isMissing", isMissing}});
    });
  }

  // Roles and scenes of the card game show the remaining time, other items the count.
  static std::string countText(const Value& item) {
    constexpr AmountStyle kCount{1'000'000, 2, "万", "亿"};
    const int id = int(item["growId"].toInt());
    const ItemKind kind = data().csv.getKind(id);
    if (kind == ItemKind::CardRole || kind == ItemKind::CardScene)
      return ShopData::getTimeString(id);
    return "x" + amountText(item["value"].toInt(), kCount);
  }

  bool isStale_ = false;
};

}  // namespace

REGISTER_VIEW(Backpack);
