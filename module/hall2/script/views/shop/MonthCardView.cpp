// The month card, and the gold week card if the server offers it. Players buy them here and claim
// their daily gift.
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/kit.h"

namespace {

struct Card {
  const char *name, *picture;
  const Value& info;  // {dayGrowId, dayGrowValue}
  int shopId;
  int64_t end;
  bool isRenewed, isReady;
  const char* claim;

  bool isRunning() const { return end > VQTimeUtil::getCurrentServerTime(); }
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
    observe(data().player.changed, [this](int id) {
      if (id == 0) refresh();
    });
    begin();
    showLoadingInstead(part("Panel_cards"), [this] { begin(); });
  }

 private:
  void begin() {
    load(*this, "gold_week_card_info", {}, [this](const Value&) { refresh(); });
    load(*this, "hall_month_card_search", {}, [this](const Value&) {
      refresh();
      hideLoading(part("Panel_cards"));
    });
  }

  void refresh() {
    std::vector<Card> cards{monthCard()};
    if (data().player.getPlayer()["goldWeekCardInfo"]["existState"].toBool())
      cards.push_back(weekCard());
    const auto isWaiting = [](const Card& card) { return card.isRunning() && card.isReady; };
    redManager().updateRedState("btnMonth", std::ranges::any_of(cards, isWaiting));
    fillPanel("Panel_cards", "Panel_card", Value(std::vector<Value>(cards.size())),
              [&](const Row& row, const Value&) { fill(row, cards[row.index]); });
  }

  void fill(const Row& row, const Card& card) {
    const Value& goods = data().csv.getGameShopByShopId(card.shopId);
    row.setText("Text_name", card.name);
    row.setPicture("Image_card", card.picture);
    row.fillPanel("Panel_items", "Panel_item",
                  itemsOf(card.info["dayGrowId"], card.info["dayGrowValue"]), showItem);
    row.setText("Text_left", "");
    if (card.isRunning())
      countdown(
          row.part<Label>("Text_left"), card.end, [this] { refresh(); },
          [](int64_t left) { return "剩余" + timeText(left, TimeStyle::Rough); });
    auto &buy = row.part<Button>("Button_buy"), &get = row.part<Button>("Button_get");
    if (arguments()["onlyShow"].toBool()) return;
    buyButton(buy, card.shopId, goods["price"].toInt(), false,
              {card.isRunning() ? "元续费" : "元购买"});
    claimButton(get, card.isReady ? AwardState::Claimable : AwardState::Claimed,
                [this, claim = card.claim] {
                  ::claim(*this, claim, {}, [this](const Value&) { refresh(); });
                });
    buy.setVisible(!card.isRunning() || card.isRenewed);
    get.setVisible(card.isRunning());
    if (!buy.isVisible() || !get.isVisible()) return;
    const float middle = buy.getPositionX();
    buy.setPositionX(middle + 110);
    get.setPositionX(middle - 110);
  }
};

}  // namespace

REGISTER_VIEW(MonthCardView);
