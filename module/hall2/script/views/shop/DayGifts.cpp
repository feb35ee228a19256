// The daily packs. The first purchase of a pack gives more than later ones. Between two purchases
// the player has to wait.
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/managers/ShowAwardData.h"

namespace {

// Lets the player choose a pack and shows its contents, price and remaining wait. loadPacks() only
// requests the data and removes the loading display; the drawing happens in refresh(), which runs
// when the shop data changes and ends in showPack(). A delivered purchase and the end of a wait
// both request the packs again, so the purchase count and time are taken from new data and not
// calculated here.
class DayGifts : public ViewBase {
 public:
  DayGifts() : ViewBase("hall2/res/dailygift/DayGifts.csb") {}

 protected:
  void onCreate() override {
    // Observed before the first request, so its answer can't be missed.
    observe(data().shop.changed, [this] { refresh(); });
    observe(itemDelivery().purchaseApplied, [this](int group) {
      if (group == GoodsGroup::DayGifts) loadPacks();
    });
    loadPacks();
    // Packs that are already in the shop data are shown at once while new ones are requested. The
    // loading display is needed only if there are none.
    if (data().shop.getDayGifts().empty()) showLoadingInPlaceOf(*root_, [this] { loadPacks(); });
    refresh();
  }

 private:
  void loadPacks() {
    loadFromServer(*this, "charge_day_gift_info", {},
                   [this](const Value&) { hideLoading(*root_); });
  }

  void refresh() {
    const Value& packs = data().shop.getDayGifts();
    setShown("Text_noGifts", packs.empty());
    for (const char* nodeName : {"Left_list", "Panel_all", "Text_11", "LastTime", "Button_buy"})
      setShown(nodeName, !packs.empty());
    if (packs.empty()) return;
    // The list can be shorter than at the last refresh: index 3 with two packs becomes 1. This has
    // to follow the check for an empty list, because size() - 1 is unsigned and would wrap around.
    chosenPackIndex_ = std::min(chosenPackIndex_, packs.size() - 1);
    fillList("Left_list", "Panel_btn", packs, [this](const Row& row, const Value& pack) {
      row.setText("Button_pack", pack["name"]);
      row.setEnabled("Button_pack", row.index != chosenPackIndex_);
      showCornerLabel(row, pack["tag"].toInt());
      row.click("Button_pack", [this, index = row.index] {
        chosenPackIndex_ = index;
        refresh();
      });
    });
    showPack(packs[chosenPackIndex_]);
  }

  void showPack(const Value& pack) {
    const bool isFirstPurchase = pack["todayBuyCount"].toInt() < 1;
    // One of the first two sections is always grey: the second while todayBuyCount is 0, the first
    // from then on. The third has no "grey" field.
    const Value sections = Value::list(
        {{{"title", "当日首次购买"},
          {"grey", !isFirstPurchase},
          {"ids", pack["firstGrowIds"]},
          {"counts", pack["firstVaules"]}},
         {{"title", "当日再次购买"},
          {"grey", isFirstPurchase},
          {"ids", pack["againGrowIds"]},
          {"counts", pack["againVaules"]}},
         {{"title", "额外赠送"}, {"ids", pack["sendGrowIds"]}, {"counts", pack["sendVaules"]}}});
    fillPanel(
        "Panel_all", "Panel_part", sections,
        [](const Row& row, const Value& section) {
          // Indexed by the section's row, so a further section needs a further picture.
          constexpr const char* kBoxPictures[] = {
              "DayTreasureLayer/bx_3.png", "DayTreasureLayer/bx_2.png", "spine/lgcj_gift.png"};
          row.setText("Text_title", section["title"]);
          row.setPicture("Image_box", kBoxPictures[row.index]);
          row.fillPanel("Panel_items", "Panel_item", itemsOf(section["ids"], section["counts"]),
                        showItem);
          row.node.setGrey(section["grey"].toBool());
        },
        10);
    // The purchase time is in seconds, the interval in minutes and the result in milliseconds:
    // 1000 and 30 give (1000 + 1800) * 1000 = 2,800,000.
    const int64_t nextPurchaseAt =
        (pack["lastBuyTime"].toInt() + pack["intervalMinuteConfig"].toInt() * 60) * 1000;
    const bool mustWait = nextPurchaseAt > VQTimeUtil::getCurrentServerTime();
    auto& timeLabel = part<Label>("LastTime");
    // All packs share this label, so the countdown of the pack shown before must stop first, or it
    // would go on writing here.
    stopCountdown(timeLabel);
    timeLabel.setText("00:00");
    if (mustWait)
      showCountdown(
          timeLabel, nextPurchaseAt, [this] { loadPacks(); },
          [](int64_t secondsLeft) { return timeText(secondsLeft, TimeStyle::ShortClock); });
    const int shopId = int(pack["shopId"].toInt());
    setBuyButton(part<Button>("Button_buy"), shopId,
                 data().csv.getGameShopByShopId(shopId)["price"].toInt());
    setEnabled("Button_buy", !mustWait);
  }

  size_t chosenPackIndex_ = 0;
};

}  // namespace

REGISTER_VIEW(DayGifts);
