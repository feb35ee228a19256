// Daily offers: the packs, and treasure boxes. A box contains random amounts of the listed items.
#include "module/hall2/script/component/Stock.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/data/ShowAwardData.h"
#include "module/hall2/script/kit.h"

namespace {

std::string boxPicture(const Value& box, const char* prefix = "bx_") {
  return std::string("DayTreasureLayer/") + prefix + box["boxId"].toText("1") + ".png";
}

// The days of a timed item, or the count of another one.
std::string countText(const Value& award, const char* field) {
  const int id = int(award["awardId"].toInt());
  const int64_t count = award[field].toInt();
  return data().csv.checkItemIsTimeProp(id) ? itemAmount(id, count) : amountText(count);
}

std::string rangeText(const Value& award) {
  const std::string minText = countText(award, "clientMin"),
                    maxText = countText(award, "clientMax");
  return minText == maxText ? minText : minText + "~" + maxText;
}

class DayTreasureLayer : public ViewBase {
 public:
  DayTreasureLayer() : ViewBase("hall2/res/DayTreasureLayer/DayTreasureLayer.csb") {}

 protected:
  void onCreate() override {
    getApp().addView("DayGifts", {}, &part("Panel_gifts"));
    setTabs({"Button_1", "Button_2"}, [this](size_t tab) {
      setShown("Panel_gifts", tab == 0);
      setShown("Panel_treasures", tab == 1);
      if (part("Panel_opened").isVisible()) closeBox();
    });
    click("Button_comfirm", SoundCue::Open, [this] { closeBox(); });
    observe(data().shop.paid, [this](const Value& notice, int group) {
      if (group == GoodsGroup::DayBoxes) purchase_ = notice;
    });
    // Called when the player has closed the list of items.
    observe(data().showAward.purchaseSaved, [this](int group) {
      if (group == GoodsGroup::DayBoxes) openBox(purchase_);
    });
    showLoadingInstead(part("Panel_boxes"), [this] { loadBoxes(); });
    loadBoxes();
  }

 private:
  void closeBox() {
    setShown("Panel_opened", false);
    setShown("Panel_boxes", true);
    loadBoxes();
  }

  void loadBoxes() {
    load(*this, "daily_treasure_info", {}, [this](const Value& info) {
      std::vector<Value> boxes(info["shopDatas"].begin(), info["shopDatas"].end());
      std::ranges::stable_sort(boxes, std::greater{},
                               [](const Value& box) { return box["treasureType"].toInt(); });
      boxes_ = boxes;
      hideLoading(part("Panel_boxes"));
      setShown("Panel_boxes", !boxes.empty() && !part("Panel_opened").isVisible());
      setShown("Text_none", boxes.empty());
      if (!boxes.empty()) refresh();
    });
  }

  Value findBox(const Value& shopId) const {
    for (const Value& box : boxes_)
      if (box["shopId"] == shopId) return box;
    return {};
  }

  void refresh() {
    const Value chosenBox = findBox(chosenShopId_), box = chosenBox ? chosenBox : boxes_[0];
    chosenShopId_ = box["shopId"];
    fillList("ListView_boxes", "Panel_box", boxes_, [this](const Row& row, const Value& listedBox) {
      row.setText("Button_box", listedBox["bookmarkName"], 160);
      row.setEnabled("Button_box", !(listedBox["shopId"] == chosenShopId_));
      row.click("Button_box", SoundCue::Open, [this, id = listedBox["shopId"]] {
        chosenShopId_ = id;
        refresh();
      });
    });
    setPicture("Image_treasure", boxPicture(box));
    showStock(Parts(part("Panel_boxes")), box);
    fillPanel("Panel_awards", "Panel_award", box["shopAwards"],
              [](const Row& row, const Value& award) {
                showItem(row, {{"growId", award["awardId"]}});
                row.setText("Text_count", rangeText(award), 100);
              });
  }

  void openBox(const Value& notice) {
    const Value box = findBox(notice["shopId"]);
    if (!box) return;
    setShown("Panel_opened", true);
    setShown("Panel_boxes", false);
    auto& chest = part<Sprite>("Image_opened");
    chest.setPicture(boxPicture(box));
    chest.stopAllActions();
    chest.setRotation(0);
    chest.runAction(sequence(repeat(sequence(rotateTo(0.08, 5), rotateTo(0.08, -5)), 8),
                             rotateTo(0.02, 0),
                             call([&chest, openPicture = boxPicture(box, "open_")] {
                               chest.setPicture(openPicture);
                               popIn(chest);
                             })));
    const Value items = ShopData::getResetItems(notice);
    fillPanel("Panel_won", "Panel_result", items, [&](const Row& row, const Value& item) {
      showItem(row, item);
      for (const Value& award : box["shopAwards"])
        if (award["awardId"] == item["growId"])
          row.setText("Text_most", "最高:" + countText(award, "clientMax"));
    });
  }

  Value boxes_, purchase_;
  Value chosenShopId_;
};

}  // namespace

REGISTER_VIEW(DayTreasureLayer);
