// The month card, and the gold week card if the server offers it. Players buy them here and claim
// their daily gift.
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ShopData.h"

namespace {

// Describes each card as a Card, so that one fillCard can draw both kinds. The two requests in
// loadCards bring no data to the view directly: their callbacks ignore the reply and call refresh,
// which builds new cards from the player's record and ShopData. A change of that record also leads
// to refresh, as does the end of a card's countdown.
struct Card {
  const char *name, *picture;
  // A reference into the player's record, not a copy. A Card must not outlive that data, so
  // refresh builds its cards anew and keeps none.
  const Value& dailyGift;  // {dayGrowId, dayGrowValue}
  int shopId;
  int64_t endsAt;
  bool isRenewable, isClaimable;
  const char* claimRequest;

  bool isRunning() const { return endsAt > VQTimeUtil::getCurrentServerTime(); }
};

Card monthCard() {
  return {"特惠月卡",
          "monthcard/month.png",
          data().player.getPlayer()["monthCardInfo"],
          int(ShopData::getMonthCard()["shopId"].toInt()),
          ShopData::getMonthCardEnd(),
          true,
          ShopData::getMonthCardStatus(),
          "hall_month_card_get"};
}

// getWeekCardStatus is read the other way round from getMonthCardStatus: here false means that the
// gift can be claimed.
Card weekCard() {
  const Value& info = data().player.getPlayer()["goldWeekCardInfo"];
  return {"黄金周卡",
          "monthcard/week.png",
          info,
          int(info["shopId"].toInt()),
          ShopData::getGoldWeekCardEnd(),
          false,
          !ShopData::getWeekCardStatus(),
          "gold_week_card_get_day_award"};
}

class MonthCardView : public ViewBase {
 public:
  MonthCardView() : ViewBase("hall2/res/monthcard/LayerMonthCard.csb") {}

 protected:
  void onCreate() override {
    observe(data().player.changed, [this](int growId) {
      if (growId == PlayerStore::kPlayerRecord) refresh();
    });
    loadCards();
    showLoadingInPlaceOf(part("Panel_cards"), [this] { loadCards(); });
  }

 private:
  void loadCards() {
    loadFromServer(*this, "gold_week_card_info", {}, [this](const Value&) { refresh(); });
    loadFromServer(*this, "hall_month_card_search", {}, [this](const Value&) {
      refresh();
      // Only this reply ends the loading display; the one for the week card just redraws.
      hideLoading(part("Panel_cards"));
    });
  }

  void refresh() {
    std::vector<Card> cards{monthCard()};
    if (data().player.getPlayer()["goldWeekCardInfo"]["existState"].toBool())
      cards.push_back(weekCard());
    const auto hasClaimableGift = [](const Card& card) {
      return card.isRunning() && card.isClaimable;
    };
    redManager().updateRedState("btnMonth", std::ranges::any_of(cards, hasClaimableGift));
    // The list holds empty values and serves for its length alone: two cards give two rows, and
    // each row takes its card by index.
    fillPanel("Panel_cards", "Panel_card", Value(std::vector<Value>(cards.size())),
              [&](const Row& row, const Value&) { fillCard(row, cards[row.index]); });
  }

  void fillCard(const Row& row, const Card& card) {
    const Value& goods = data().csv.getGameShopByShopId(card.shopId);
    row.setText("Text_name", card.name);
    row.setPicture("Image_card", card.picture);
    row.fillPanel(
        "Panel_items", "Panel_item",
        itemsOf(card.dailyGift["dayGrowId"], card.dailyGift["dayGrowValue"]),
        [](const Row& cell, const Value& item) { showItem(cell, item, kFullAmountStyle); });
    // A card that isn't running gets no countdown, so its text has to be cleared here.
    row.setText("Text_left", "");
    if (card.isRunning())
      showCountdown(
          row.part<Label>("Text_left"), card.endsAt, [this] { refresh(); },
          [](int64_t secondsLeft) { return "剩余" + timeText(secondsLeft, TimeStyle::Rough); });
    auto &purchaseButton = row.part<Button>("Button_buy"),
         &giftButton = row.part<Button>("Button_get");
    // With onlyShow the view is a mere display, and none of the button setup below runs.
    if (arguments()["onlyShow"].toBool()) return;
    setBuyButton(purchaseButton, card.shopId, goods["price"].toInt(), false,
                 {card.isRunning() ? "元续费" : "元购买"});
    // The handler copies claimRequest and not the card, because the card lives in a local vector
    // of refresh and is gone when the player taps.
    setClaimButton(giftButton, card.isClaimable ? AwardState::Claimable : AwardState::Claimed,
                   [this, claimRequest = card.claimRequest] {
                     ::claim(*this, claimRequest, {}, [this](const Value&) { refresh(); });
                   });
    // A running week card shows only the gift button, a running month card shows both, and a card
    // that has ended shows only the purchase button.
    purchaseButton.setVisible(!card.isRunning() || card.isRenewable);
    giftButton.setVisible(card.isRunning());
    if (!purchaseButton.isVisible() || !giftButton.isVisible()) return;
    // Read before either button moves. From x = 200, the purchase button goes to 310 and the gift
    // button to 90.
    const float middleX = purchaseButton.getPositionX();
    purchaseButton.setPositionX(middleX + 110);
    giftButton.setPositionX(middleX - 110);
  }
};

}  // namespace

REGISTER_VIEW(MonthCardView);
