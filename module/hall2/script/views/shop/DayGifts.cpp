// The daily packs. The first purchase of a pack gives more than later ones. Between two purchases
// the player has to wait.
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/ShowAwardData.h"
#include "module/hall2/script/kit.h"

namespace {

class DayGifts : public ViewBase {
 public:
  DayGifts() : ViewBase("hall2/res/dailygift/DayGifts.csb") {}

 protected:
  void onCreate() override {
    observe(data().shop.changed, [this] { refresh(); });
    observe(data().showAward.purchaseSaved, [this](int group) {
      if (group == GoodsGroup::DayGifts) begin();
    });
    begin();
    if (data().shop.getDayGifts().empty()) showLoadingInstead(*root_, [this] { begin(); });
    refresh();
  }

 private:
  void begin() {
    load(*this, "charge_day_gift_info", {}, [this](const Value&) { hideLoading(*root_); });
  }

  void refresh() {
    const Value& packs = data().shop.getDayGifts();
    setShown("Text_noGifts", packs.empty());
    for (const char* part : {"Left_list", "Panel_all", "Text_11", "LastTime", "Button_buy"})
      setShown(part, !packs.empty());
    if (packs.empty()) return;
    chosen_ = std::min(chosen_, packs.size() - 1);
    fillList("Left_list", "Panel_btn", packs, [this](const Row& row, const Value& pack) {
      row.setText("Button_pack", pack["name"]);
      row.setEnabled("Button_pack", row.index != chosen_);
      showMark(row, pack["tag"].toInt());
      row.click("Button_pack", [this, index = row.index] {
        chosen_ = index;
        refresh();
      });
    });
    show(packs[chosen_]);
  }

  void show(const Value& pack) {
    const bool isFirst = pack["todayBuyCount"].toInt() < 1;
    const Value parts = Value::list(
        {{{"title", "当日首次购买"},
          {"grey", !isFirst},
          {"ids", pack["firstGrowIds"]},
          {"counts", pack["firstVaules"]}},
         {{"title", "当日再次购买"},
          {"grey", isFirst},
          {"ids", pack["againGrowIds"]},
          {"counts", pack["againVaules"]}},
         {{"title", "额外赠送"}, {"ids", pack["sendGrowIds"]}, {"counts", pack["sendVaules"]}}});
    fillPanel(
        "Panel_all", "Panel_part", parts,
        [](const Row& row, const Value& part) {
          constexpr const char* kBoxes[] = {"DayTreasureLayer/bx_3.png",
                                            "DayTreasureLayer/bx_2.png", "spine/lgcj_gift.png"};
          row.setText("Text_title", part["title"]);
          row.setPicture("Image_box", kBoxes[row.index]);
          row.fillPanel("Panel_items", "Panel_item", itemsOf(part["ids"], part["counts"]),
                        showItem);
          row.node.setGrey(part["grey"].toBool());
        },
        10);
    const int64_t again =
        (pack["lastBuyTime"].toInt() + pack["intervalMinuteConfig"].toInt() * 60) * 1000;
    const bool mustWait = again > VQTimeUtil::getCurrentServerTime();
    auto& clock = part<Label>("LastTime");
    stopCountdown(clock);
    clock.setText("00:00");
    if (mustWait)
      countdown(
          clock, again, [this] { begin(); },
          [](int64_t left) { return timeText(left, TimeStyle::ShortClock); });
    const int shopId = int(pack["shopId"].toInt());
    buyButton(part<Button>("Button_buy"), shopId,
              data().csv.getGameShopByShopId(shopId)["price"].toInt());
    setEnabled("Button_buy", !mustWait);
  }

  size_t chosen_ = 0;
};

}  // namespace

REGISTER_VIEW(DayGifts);
