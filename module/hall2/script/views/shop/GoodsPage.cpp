// A page of the shop: timed offers, the month card, and the goods of one group.
#include "module/config/config.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/component/kit.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/ShopData.h"

namespace {

// Goods for 1000 yuan and more are hidden from some players.
bool isHidden(const Value& goods, bool isOffer) {
  // On iOS only ordinary goods are affected: an offer at the same price stays visible there unless
  // isHideGoods() applies.
  const bool hidesExpensiveGoods =
      ChannelData::isHideGoods() || (!isOffer && host().facts.platform == "ios");
  // Prices are in hundredths of a yuan, so 100'000 is 1000 yuan, and 99'999 is still shown.
  return hidesExpensiveGoods && goods["price"].toInt() >= 100'000;
}

// What is added to the goods. The field is a text such as "100001,6000": the grow id and the count.
int64_t bonusOf(const Value& goods) {
  // Uses the first entry only and drops its id: the example above gives 6000.
  return parseAwardItems(goods["other"].toText())[0]["value"].toInt();
}

std::string goldOfferText(const Value& offer) {
  const int vipLevel = data().player.getMemberInfo().level;
  const auto fieldText = [&](const char* field) { return amountText(offer[field].toInt()); };
  // Below level 2 the player sees a hint about member bonuses. From level 2 on, the line names the
  // level and the amount in "vipValue".
  const std::string vipText =
      vipLevel < 2 ? "会员2起更多加赠" : textf("会员%d：", vipLevel) + fieldText("vipValue");
  return "基础：" + fieldText("baseValue") + "\n" + vipText + "\n活动：" +
         fieldText("activeValue") + "\n共得：" + fieldText("totalValue");
}

std::string diamondOfferText(const Value& offer, const Value& goods) {
  // The three amounts have different sources: the diamonds come from the shop table, the usual
  // bonus from the goods, and the timed one from the offer.
  const int64_t diamonds = data().csv.getShopInfoGrowId(goods)["growValue"].toInt();
  return amountText(diamonds) + "钻石\n赠" + amountText(bonusOf(goods)) + "\n限时加赠" +
         amountText(offer["growValue"][0].toInt());
}

// refresh() puts three kinds of goods into one list: offers first, then the month card, then the
// goods of the group. fillCell() tells them apart by their fields: "offer" marks an offer, "items"
// the month card, and goods with neither are ordinary. A field with one of these names on ordinary
// goods would change how the cell is drawn.
class GoodsPage : public ViewBase {
 public:
  GoodsPage() : ViewBase("hall2/res/shop/GoodsPage.csb") {}

 protected:
  void onCreate() override {
    observe(data().shop.changed, [this] { refresh(); });
    refresh();
  }

 private:
  void refresh() {
    Value shownGoods = Value::list();
    addOffers(shownGoods);
    if (sells(Grow::GOLD) || sells(Grow::DIAMOND)) addMonthCard(shownGoods);
    // The separate group for card games applies only if the caller passed one and the current game
    // isn't a fishing game.
    const bool isCardGame = arguments().has("cardGroup") && !GamesData::isFishing();
    const Value& group = arguments()[isCardGame ? "cardGroup" : "group"];
    for (const Value& goods : data().csv.getGameShopByGroupType(int(group.toInt())))
      if (!isHidden(goods, false)) shownGoods.push(goods);
    constexpr size_t kColumns = 5;
    setShown("Panel_treasures", !shownGoods.empty() && shownGoods.size() <= kColumns);
    fillGrid("ListView_goods", "Panel_card", shownGoods,
             [this](Row row, const Value& goods) { fillCell(row, goods); });
  }

  bool sells(int growId) const { return arguments()["growId"] == growId; }

  // When the next offer begins or ends, the page refreshes itself and requests the current offers.
  void addOffers(Value& shownGoods) {
    // The largest value stands for no change ahead, in which case no countdown is started below.
    int64_t nextOfferChangeAt = INT64_MAX;
    for (const std::string_view field : {"chargeCountInfo", "chargeTimeInfo"})
      for (const Value& offer : data().shop.getShopActiveData()[field]) {
        const int64_t offerState = OfferData::checkActiveState(offer);
        if (!(offer["growId"][0] == arguments()["growId"]) || offerState == OfferData::Over)
          continue;
        const bool isUpcoming = offerState == OfferData::NotBegun;
        // Keeps the earliest change: with one offer ending at 500 and another beginning at 300,
        // the page refreshes at 300. This happens before the check for hidden goods, so offers
        // that aren't shown count too.
        nextOfferChangeAt =
            std::min(nextOfferChangeAt, offer[isUpcoming ? "startTime" : "endTime"].toInt());
        Value goods = data().csv.getGameShopByShopId(int(offer["shopId"].toInt()));
        if (isUpcoming || !goods || isHidden(goods, true)) continue;
        goods.set("offer", offer);
        // Offers from "chargeCountInfo" are always limited, the others only if they have a count.
        // fillOffer() treats goods without "left" as unlimited.
        if (field == "chargeCountInfo" || offer.has("count"))
          goods.set("left", offer["count"].toInt());
        shownGoods.push(goods);
      }
    if (nextOfferChangeAt == INT64_MAX) return;
    showCountdown(part<Label>("Text_change"), nextOfferChangeAt, [this] {
      data().shop.updataActive();
      refresh();
    });
  }

  static void addMonthCard(Value& shownGoods) {
    if (config().isFishingOnlyEdition) return;
    Value monthCard = ShopData::getMonthCard();
    monthCard.set("items", itemsOf(data().player.getPlayer()["monthCardInfo"]["dayGrowId"],
                                   data().player.getPlayer()["monthCardInfo"]["dayGrowValue"]));
    shownGoods.push(monthCard);
  }

  void fillCell(const Row& row, const Value& goods) {
    // fillOffer() and fillMonthCard() may replace this name with a longer one, so it has to be set
    // before they run.
    row.setText("Text_name", goods["name"], 200);
    setGoodsButton(row.part<Button>("Button_buy"), goods);
    if (goods.has("offer"))
      fillOffer(row, goods["offer"], goods);
    else if (goods.has("items"))
      fillMonthCard(row, goods);
    else
      fillGoods(row, goods);
  }

  void fillOffer(const Row& row, const Value& offer, const Value& goods) const {
    row.setText("Text_info",
                sells(Grow::GOLD) ? goldOfferText(offer) : diamondOfferText(offer, goods));
    // With 3 left, the name gets " 剩余3次". Without a limit, gold offers say so and diamond offers
    // add nothing.
    const std::string remainingText = goods.has("left")   ? " 剩余" + goods["left"].toText() + "次"
                                      : sells(Grow::GOLD) ? " 不限次"
                                                          : "";
    row.setText("Text_name", goods["name"].toText() + remainingText, 200);
    // Needs no action at the end, because the countdown in addOffers() already refreshes the page
    // when an offer ends.
    showCountdown(row.part<Label>("Text_bonus"), offer["endTime"].toInt(), {},
                  [label = sells(Grow::GOLD) ? "抢购时间:" : ""](int64_t secondsLeft) {
                    return label + timeText(secondsLeft, TimeStyle::ThreeUnits);
                  });
    row.part<Button>("Button_buy").setBright(!goods.has("left") || goods["left"].toInt() > 0);
  }

  static void fillMonthCard(const Row& row, const Value& monthCard) {
    constexpr int kOneYuan = 100;
    if (const int64_t bonus = bonusOf(monthCard); bonus > 0)
      row.setText("Text_name", monthCard["name"].toText() + " 赠" + amountText(bonus) + "金币",
                  200);
    row.fillPanel("Panel_items", "Panel_item", monthCard["items"], showItem);
    // At exactly 100, which is one yuan, the line about daily rewards is left out.
    row.setText("Text_bonus", monthCard["price"] == kOneYuan ? "" : "每天都可领取以上奖励哦", 200);
  }

  void fillGoods(const Row& row, const Value& goods) const {
    showCornerLabel(row, goods["mark"].toInt());
    row.setShown("Panel_double",
                 data().shop.checkFirstChargeDoubleGoods(int(goods["shopId"].toInt())));
    // The goods' own picture comes first. Without one, the cell shows the icon of the item that
    // the shop table lists for them.
    if (goods.has("icon"))
      row.setPicture("Image_icon", "shop/" + goods["icon"].toText() + ".png");
    else
      showItemIcon(row.part<Sprite>("Image_icon"),
                   int(data().csv.getShopInfoGrowId(goods)["growId"].toInt()));
    const int64_t bonus = bonusOf(goods);
    if (bonus > 0)
      row.setText("Text_bonus", "赠" + amountText(bonus) + (sells(Grow::GOLD) ? "金币" : "钻石"));
  }
};

}  // namespace

REGISTER_VIEW(GoodsPage);
