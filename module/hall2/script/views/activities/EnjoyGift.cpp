// Two packs that can be bought once. For one of them the player chooses an extra item.
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/GiftChooser.h"

namespace {

// The choice of the extra item is kept in the record as choiceId. It decides whether the rows can
// be tapped and what the buy button of the right pack does.
struct ZXLB : ActivityPage {
  ZXLB() : ActivityPage({"hall2/res/Activity/new/ZXLB/ZXLB.csb", "active_enjoy_gift_info"}) {}

  void show(const Value& info) override {
    // A missing field becomes -1, the value of kNoChoice.
    const int64_t chosenExtraId = info["choiceId"].toInt(-1);
    showBanner("Image_bg");
    showPeriod("activity_time");
    setEntryRedDot(false);
    showPack("Image_left", info["onlyShopInfo"], 1);
    showPack("Image_right", info["customizeShopInfo"], 4);
    fillPanel(
        "Panel_extras", "Panel_extra", info["customizeExtras"],
        [=, this](const Row& row, const Value& extraItem) {
          const bool isChosen = extraItem["id"] == chosenExtraId;
          // Before the choice the picture takes no taps itself, which leaves them to the row and
          // its question.
          showItem(row, chosenExtraId == kNoChoice ? withUntappablePicture(itemsOf(extraItem)[0])
                                                   : itemsOf(extraItem)[0]);
          row.setShown("Text_prop_sel", isChosen);
          row.setChosen(isChosen);
          // Once an extra item is chosen, rows get no handler, so the page offers no second
          // choice.
          if (chosenExtraId == kNoChoice)
            row.click(SoundCue::Open, [this, extraItem] { choose(extraItem); });
        },
        4);
    auto& button = part<Button>("Image_right/Button_buy");
    // Must follow showPack(), which sets up this button. The handler set here replaces the
    // purchase until an extra item is chosen.
    if (chosenExtraId == kNoChoice && !isBought(info["customizeShopInfo"]))
      button.onClick = [] { newTip("请先选择自定奖励"); };
  }

  bool isBought(const Value& pack) const {
    return currentInfo()["buyShopIds"].contains(pack["shopId"]);
  }

  void showPack(const char* panel, const Value& pack, size_t maxItems) const {
    const Row row(part(panel));
    // The variable hides the method of the same name, so the call needs this->.
    const bool isBought = this->isBought(pack);
    row.fillPanel("Panel_items", "Panel_item",
                  firstFew(itemsOf(pack["baseGrowId"], pack["baseGrowValue"]), maxItems), showItem);
    row.setText("limitBuy", isBought ? "限购1/1次" : "限购0/1次");
    setBuyButton(row.part<Button>("Button_buy"), int(pack["shopId"].toInt()), pack["price"].toInt(),
                 isBought, {"元购买"});
  }

  void choose(const Value& extraItem) {
    askToConfirmGift(*this, "showPopSelGiftLayer", extraItem, [this, id = extraItem["id"]] {
      // The record takes the id from the reply, not the one that was sent.
      sendRequest("active_enjoy_gift_choice", {{"choiceId", id}},
                  [](Value& info, const Value& reply) { info.set("choiceId", reply["choiceId"]); });
    });
  }

  static constexpr int kNoChoice = -1;
};

}  // namespace

REGISTER_ACTIVITY(45, ZXLB, "尊享礼包");
