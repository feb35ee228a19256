// Packs for newcomers, with a page each. The player chooses an extra item before buying one.
#include "module/hall2/script/views/activities/ActivityPage.h"
#include "module/hall2/script/views/activities/GiftChooser.h"

namespace {

// Shows each pack on a page of its own and takes the player from choosing an extra item to buying
// the pack. show() turns the server's list round and has fillPack() draw one page per entry. What
// a page allows depends on three fields of the record: choiceId, alreadyBuy and the shopId of the
// goods. A click on an extra item goes through choose(), which asks for confirmation, sends the
// choice and replaces the record with the reply. The page keeps no state of its own.
struct OptionalGift : ActivityPage {
  OptionalGift()
      : ActivityPage({"hall2/res/NewerAct/ZXLB/ZXLB.csb", "active_optional_gift_info"}) {}

  bool isEmpty(const Value&) const override { return false; }  // the layout has a text for that

  // The server's first pack is on the last page, which is shown first.
  void show(const Value& info) override {
    Value packs = Value::list();
    // The test comes before the decrement, so the unsigned index can't run below zero and an empty
    // list is skipped. Three packs are pushed in the order 2, 1, 0.
    for (size_t i = info["allInfo"].size(); i-- > 0;) packs.push(info["allInfo"][i]);
    setShown("Text_tips4", packs.empty());
    setShown("PageView", !packs.empty());
    if (!packs.empty()) setEntryRedDot(false);
    fillList("PageView", "Panel_pack", packs,
             [this](const Row& row, const Value& pack) { fillPack(row, pack); });
    auto& pages = part<PageView>("PageView");
    // Turns a distance of 30 into a fraction of the view's width: at a width of 600 it is 0.05.
    pages.setMinDragFraction(30 / pages.getContentSize().width);
    // The last index is the server's first pack. Without the check, size() - 1 would wrap round
    // for an empty list.
    if (!packs.empty()) pages.turnTo(packs.size() - 1, 0);
    setUpPageArrows(pages, part("Button_leftArrow"), part("Button_rightArrow"));
  }

  void fillPack(const Row& row, const Value& pack) {
    const Value& goods = pack["shopInfo"];
    // The fallback of -1 keeps a missing choice apart from 0. A negative value disables the
    // purchase below, while any value up to 0 leaves all the extra items selectable.
    const int64_t chosenExtraId = pack["choiceId"].toInt(-1), price = goods["price"].toInt();
    const bool isBought = pack["alreadyBuy"].toBool();
    row.setText("Text_tips", yuanText(price, "元自选礼包"));
    row.setText("Text_tips3", isBought ? "限购1/1次" : "限购0/1次");
    row.fillPanel("Panel_baseReward", "Panel_item",
                  itemsOf(goods["baseGrowId"], goods["baseGrowValue"]), showItem);
    auto& purchaseButton = row.part<Button>("Button_buy");
    setBuyButton(purchaseButton, int(goods["shopId"].toInt()), price, isBought, {"元购买"});
    if (chosenExtraId < 0) row.setEnabled("Button_buy", false);
    // Set after setBuyButton(), so that this handler is the one that stays: while the goods have
    // no shopId, a click only shows the hint.
    if (!goods["shopId"].toInt()) purchaseButton.onClick = [] { newTip("还未选择礼包"); };
    row.fillPanel(
        "Panel_extraReward", "Panel_gift", pack["extras"],
        [=, this](const Row& cell, const Value& extraItem) {
          // With choiceId 7, item 7 is marked as chosen and the buttons of the others are hidden.
          // With 0 or -1 no item is chosen and each keeps its button.
          const bool isChosen = chosenExtraId > 0 && extraItem["id"] == chosenExtraId;
          cell.fillPanel("Panel_items", "Panel_prop", itemsOf(extraItem), showItem, 4);
          cell.setShown("Button_selected", chosenExtraId <= 0 || isChosen);
          setClaimButton(cell.part<Button>("Button_selected"),
                         isChosen ? AwardState::Claimed : AwardState::Claimable,
                         [this, extraItem] { choose(extraItem); },
                         {.claimable = "选择", .claimed = "已选择"});
        },
        8);
  }

  void choose(const Value& extraItem) {
    askToConfirmGift(*this, "showOptionalGiftLayer", extraItem, [this, id = extraItem["id"]] {
      // The reply replaces the whole record, so it must have the same form as the record that
      // show() reads, with allInfo and its packs.
      sendRequest("active_optional_gift_choice", {{"choiceId", id}},
                  [](Value& info, const Value& reply) { info = reply; });
    });
  }
};

}  // namespace

REGISTER_ACTIVITY(212, OptionalGift, "自选礼包");
