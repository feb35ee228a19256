// Daily offers: the packs, and treasure boxes. A box contains random amounts of the listed items.
#include "module/hall2/script/component/Stock.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/managers/ShowAwardData.h"

namespace {

// Shows the daily packs on one tab and the treasure boxes on the other. loadBoxes() sorts the
// answer into boxes_, and refresh() draws the list and the chosen box from it. A purchase arrives
// in two steps: goodsPaid stores the notice, and purchaseApplied later opens the box with it.
// While a box is open its panel replaces the list, until closeBox() swaps them back and requests
// the boxes again.
std::string boxPicture(const Value& box, const char* prefix = "bx_") {
  return std::string("DayTreasureLayer/") + prefix + box["boxId"].toText("1") + ".png";
}

// The days of a timed item, or the count of another one.
std::string countText(const Value& award, const char* field) {
  const int itemId = int(award["awardId"].toInt());
  const int64_t count = award[field].toInt();
  return data().csv.checkItemIsTimeProp(itemId) ? itemAmountText(itemId, count) : amountText(count);
}

std::string rangeText(const Value& award) {
  const std::string minText = countText(award, "clientMin"),
                    maxText = countText(award, "clientMax");
  // Compares the finished texts: 5 and 5 give "5", while 5 and 10 give "5~10".
  return minText == maxText ? minText : minText + "~" + maxText;
}

class DayTreasureLayer : public ViewBase {
 public:
  DayTreasureLayer() : ViewBase("hall2/res/DayTreasureLayer/DayTreasureLayer.csb") {}

 protected:
  void onCreate() override {
    getApp().addView("DayGifts", {}, &part("Panel_gifts"));
    setTabs({"Button_1", "Button_2"}, [this](size_t tabIndex) {
      setShown("Panel_gifts", tabIndex == 0);
      setShown("Panel_treasures", tabIndex == 1);
      // Without this, the player would return to the boxes and still find the opened one in place
      // of the list.
      if (part("Panel_opened").isVisible()) closeBox();
    });
    click("Button_comfirm", SoundCue::Open, [this] { closeBox(); });
    observe(data().shop.goodsPaid, [this](const Value& notice, int group) {
      // Kept because purchaseApplied passes only the group, and openBox() needs the shop id and
      // the items.
      if (group == GoodsGroup::DayBoxes) purchaseNotice_ = notice;
    });
    // Called when the player has closed the list of items.
    observe(itemDelivery().purchaseApplied, [this](int group) {
      if (group == GoodsGroup::DayBoxes) openBox(purchaseNotice_);
    });
    showLoadingInPlaceOf(part("Panel_boxes"), [this] { loadBoxes(); });
    loadBoxes();
  }

 private:
  void closeBox() {
    setShown("Panel_opened", false);
    setShown("Panel_boxes", true);
    loadBoxes();
  }

  void loadBoxes() {
    loadFromServer(*this, "daily_treasure_info", {}, [this](const Value& info) {
      std::vector<Value> boxes(info["shopDatas"].begin(), info["shopDatas"].end());
      // Higher types come first. The stable sort keeps the server's order among boxes of the same
      // type.
      std::ranges::stable_sort(boxes, std::greater{},
                               [](const Value& box) { return box["treasureType"].toInt(); });
      boxes_ = boxes;
      hideLoading(part("Panel_boxes"));
      // An answer can arrive while an opened box is shown. The list then stays hidden, and
      // closeBox() brings it back.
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
    // Falls back to the first box if none was chosen yet or the chosen one is no longer in the
    // list. boxes_ must not be empty here, which loadBoxes() checks before the call.
    const Value foundBox = findBox(chosenBoxShopId_), shownBox = foundBox ? foundBox : boxes_[0];
    chosenBoxShopId_ = shownBox["shopId"];
    fillList("ListView_boxes", "Panel_box", boxes_, [this](const Row& row, const Value& listedBox) {
      row.setText("Button_box", listedBox["bookmarkName"], 160);
      row.setEnabled("Button_box", !(listedBox["shopId"] == chosenBoxShopId_));
      row.click("Button_box", SoundCue::Open, [this, id = listedBox["shopId"]] {
        chosenBoxShopId_ = id;
        refresh();
      });
    });
    setPicture("Image_treasure", boxPicture(shownBox));
    showLimitAndBuyButton(Parts(part("Panel_boxes")), shownBox);
    fillPanel("Panel_awards", "Panel_award", shownBox["shopAwards"],
              [](const Row& row, const Value& award) {
                showItem(row, {{"growId", award["awardId"]}});
                row.setText("Text_count", rangeText(award), 100);
              });
  }

  void openBox(const Value& purchaseNotice) {
    const Value box = findBox(purchaseNotice["shopId"]);
    // A notice for a box that isn't in the list opens nothing.
    if (!box) return;
    setShown("Panel_opened", true);
    setShown("Panel_boxes", false);
    auto& boxSprite = part<Sprite>("Image_opened");
    boxSprite.setPicture(boxPicture(box));
    // An earlier opening may still be running. Its last step would put the wrong open picture on
    // this box, and stopping it halfway can leave the box tilted, hence the reset of the rotation.
    boxSprite.stopAllActions();
    boxSprite.setRotation(0);
    // Eight swings of 0.08 + 0.08 seconds take 1.28 seconds. The box then stands upright again
    // within 0.02 seconds, and only after that changes to the open picture.
    boxSprite.runAction(sequence(repeat(sequence(rotateTo(0.08, 5), rotateTo(0.08, -5)), 8),
                                 rotateTo(0.02, 0),
                                 call([&boxSprite, openedPicture = boxPicture(box, "open_")] {
                                   boxSprite.setPicture(openedPicture);
                                   popIn(boxSprite);
                                 })));
    const Value items = ShopData::getResetItems(purchaseNotice);
    fillPanel("Panel_won", "Panel_result", items, [&](const Row& row, const Value& item) {
      showItem(row, item);
      // Finds the award that belongs to the item, so that the highest possible amount appears next
      // to the one received.
      for (const Value& award : box["shopAwards"])
        if (award["awardId"] == item["growId"])
          row.setText("Text_most", "最高:" + countText(award, "clientMax"));
    });
  }

  Value boxes_, purchaseNotice_;
  // A shop id and not an index, so the choice survives a reload that changes the order.
  Value chosenBoxShopId_;
};

}  // namespace

REGISTER_VIEW(DayTreasureLayer);
