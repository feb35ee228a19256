// What is sold anew each day: gifts, and boxes that hold more or less of what is listed.
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/kit.h"

namespace {

constexpr int kBoxes = 37;  // the group of these goods

std::string picture(const Value& box) {
  return "DayTreasureLayer/bx_" + box["boxId"].toText("1") + ".png";
}

std::string rangeText(const Value& award) {
  const std::string least = amountText(award["clientMin"].toInt()),
                    most = amountText(award["clientMax"].toInt());
  return least == most ? least : least + "~" + most;
}

class DayTreasureLayer : public ViewBase {
 public:
  DayTreasureLayer() : ViewBase("hall2/res/DayTreasureLayer/DayTreasureLayer.csb") {}

 protected:
  void onCreate() override {
    getApp().addView("DayGifts", {}, &part("Panel_gifts"));
    tabs({"Button_1", "Button_2"}, [this](size_t tab) {
      setShown("Panel_gifts", tab == 0);
      setShown("Panel_boxes", tab == 1);
    });
    click("Button_comfirm", Cue::Open, [this] {
      setShown("Panel_opened", false);
      begin();
    });
    observe(data().shop.paid, [this](const Value& notice, int group) {
      if (group == kBoxes) open(notice);
    });
    begin();
  }

 private:
  void begin() {
    load(*this, "daily_treasure_info", {}, [this](const Value& info) {
      std::vector<Value> boxes(info["shopDatas"].begin(), info["shopDatas"].end());
      std::ranges::stable_sort(boxes, std::greater{},
                               [](const Value& box) { return box["treasureType"].toInt(); });
      boxes_ = boxes;
      if (!boxes.empty()) refresh();
    });
  }

  Value find(const Value& shopId) const {
    for (const Value& box : boxes_)
      if (box["shopId"] == shopId) return box;
    return {};
  }

  void refresh() {
    const Value known = find(chosen_), box = known ? known : boxes_[0];
    chosen_ = box["shopId"];
    fillList("ListView_boxes", "Panel_box", boxes_, [this](const Row& row, const Value& one) {
      row.setText("Button_box", one["bookmarkName"], 160);
      row.setEnabled("Button_box", !(one["shopId"] == chosen_));
      row.click("Button_box", Cue::Open, [this, id = one["shopId"]] {
        chosen_ = id;
        refresh();
      });
    });
    setPicture("Image_treasure", picture(box));
    const int64_t count = box["alreadyBuyCount"].toInt(), limit = box["buyCountLimit"].toInt();
    setText("Text_limit", "限购 " + progressText(count, limit));
    buyButton(part<Button>("Button_buyBox"), int(chosen_.toInt()), box["price"].toInt(),
              count >= limit);
    fillGrid("ListView_awards", "Panel_award", box["shopAwards"],
             [](const Row& row, const Value& award) {
               showItem(row, {{"growId", award["awardId"]}});
               row.setText("Text_count", rangeText(award), 100);
             });
  }

  void open(const Value& notice) {
    const Value box = find(notice["shopId"]);
    if (!box) return;
    setShown("Panel_opened", true);
    setPicture("Image_opened", picture(box));
    Node& chest = part("Image_opened");
    chest.stopAllActions();
    chest.setRotation(0);
    chest.runAction(repeat(sequence(rotateTo(0.08, 5), rotateTo(0.08, -5)), 8));
    chest.performWithDelay([&chest] { popIn(chest); }, 1.3);
    const Value won = ShopData::getResetItems(notice);
    fillPanel("Panel_won", "Panel_result", won, [&](const Row& row, const Value& item) {
      showItem(row, item);
      for (const Value& award : box["shopAwards"])
        if (award["awardId"] == item["growId"])
          row.setText("Text_most", "最高:" + amountText(award["clientMax"].toInt()));
    });
  }

  Value boxes_, chosen_;  // the shopId
};

}  // namespace

REGISTER_VIEW(DayTreasureLayer);
