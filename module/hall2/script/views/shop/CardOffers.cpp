// Cards that are offered after the first purchase. They give some items immediately, and each day
// the same items as the month card.
//
// With the argument "onlyShow", a view shows only the gold and the daily items, and the player
// can't buy the card there. PayFirstView uses this to explain the card that a pack contains.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/CsvData.h"

namespace {

class CardOffer : public ViewBase {
 protected:
  // `cardItemId` is the item that stands for the card itself. It isn't shown among the others.
  CardOffer(const char* title, const char* purchaseField, int cardItemId)
      : ViewBase("hall2/res/WeekCardLayer/WeekCardLayer.csb"),
        title_(title),
        purchaseField_(purchaseField),
        cardItemId_(cardItemId) {}

  void onCreate() override {
    closeWhenBought(*this, "firstGift", purchaseField_);
    setText("Text_title", title_);
    const Value& monthCard = data().player.getPlayer()["monthCardInfo"];
    const bool isPreview = arguments()["onlyShow"].toBool();
    const Value items = itemsOf(offer());
    if (isPreview)
      setText("Text_gold", "金币x" + amountText(amountOf(items, Grow::GOLD)));
    else
      showItems("Panel_now", items);
    setShown("Panel_first", !isPreview);
    setShown("Image_card", isPreview);
    showItems("Panel_daily", itemsOf(monthCard["dayGrowId"], monthCard["dayGrowValue"]));
    setGoodsButton(part<Button>("Button_buy"),
                   data().csv.getGameShopByShopId(int(offer()["shopId"].toInt())));
    setShown("Button_buy", !isPreview);
  }

  virtual const Value& offer() const = 0;

 private:
  void showItems(const char* panelName, const Value& allItems) {
    Value items = Value::list();
    for (const Value& item : allItems)
      if (!(item["growId"] == cardItemId_)) items.push(item);
    fillPanel(panelName, "Panel_item", items, showItem);
  }

  // `purchaseField_` is the field that a purchase changes.
  const char *const title_, *const purchaseField_;
  const int cardItemId_;
};

class WeekCardView : public CardOffer {
 public:
  WeekCardView() : CardOffer("七日周卡", "currBuyShopId", 100205) {}

 private:
  const Value& offer() const override {
    return data().player.getPlayer()["firstGift"]["firstGiftShop"][3];
  }
};

class HalfMonthCard : public CardOffer {
 public:
  HalfMonthCard() : CardOffer("半月卡", "halfMonthCarge", 100206) {}

 private:
  void onCreate() override {
    CardOffer::onCreate();
    cmd("hall_month_card_search");
  }
  const Value& offer() const override {
    return data().player.getPlayer()["firstGift"]["halfMonthCarge"];
  }
};

}  // namespace

REGISTER_VIEW(WeekCardView);
REGISTER_VIEW(HalfMonthCard);
