// A page of the shop: timed offers, the month card, and the goods of one group.
#include "module/config/config.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/Offer.h"
#include "module/hall2/script/data/ChannelData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/GamesData.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/hall2/script/kit.h"

namespace {

// Goods for 1000 yuan and more are hidden from some players.
bool isHidden(const Value& goods, bool isOffer) {
  const bool hidesExpensive =
      ChannelData::isHideGoods() || (!isOffer && host().facts.platform == "ios");
  return hidesExpensive && goods["price"].toInt() >= 100'000;
}

// What is added to the goods. The field is a text such as "100001,6000": the grow id and the count.
int64_t bonusOf(const Value& goods) {
  return awardItems(goods["other"].toText())[0]["value"].toInt();
}

std::string goldOfferText(const Value& offer) {
  const int level = data().player.getMemberInfo().level;
  const auto amount = [&](const char* field) { return amountText(offer[field].toInt()); };
  const std::string vipText =
      level < 2 ? "会员2起更多加赠" : textf("会员%d：", level) + amount("vipValue");
  return "基础：" + amount("baseValue") + "\n" + vipText + "\n活动：" + amount("activeValue") +
         "\n共得：" + amount("totalValue");
}

std::string diamondOfferText(const Value& offer, const Value& goods) {
  const int64_t diamonds = data().csv.getShopInfoGrowId(goods)["growValue"].toInt();
  return amountText(diamonds) + "钻石\n赠" + amountText(bonusOf(goods)) + "\n限时加赠" +
         amountText(offer["growValue"][0].toInt());
}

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
    Value cards = Value::list();
    addOffers(cards);
    if (sells(Grow::GOLD) || sells(Grow::DIAMOND)) addMonthCard(cards);
    const bool isCardGame = arguments().has("cardGroup") && !GamesData::isFishing();
    const Value& group = arguments()[isCardGame ? "cardGroup" : "group"];
    for (const Value& goods : data().csv.getGameShopByGroupType(int(group.toInt())))
      if (!isHidden(goods, false)) cards.push(goods);
    constexpr size_t kColumns = 5;
    setShown("Panel_treasures", !cards.empty() && cards.size() <= kColumns);
    fillGrid("ListView_goods", "Panel_card", cards,
             [this](Row row, const Value& card) { fillCard(row, card); });
  }

  bool sells(int growId) const { return arguments()["growId"] == growId; }

  // When the next offer begins or ends, the page refreshes itself and requests the current offers.
  void addOffers(Value& cards) {
    int64_t nextChangeAt = INT64_MAX;
    for (const std::string_view field : {"chargeCountInfo", "chargeTimeInfo"})
      for (const Value& offer : data().shop.getShopActiveData()[field]) {
        const int64_t state = OfferData::checkActiveState(offer);
        if (!(offer["growId"][0] == arguments()["growId"]) || state == OfferData::Over) continue;
        const bool isWaiting = state == OfferData::NotBegun;
        nextChangeAt = std::min(nextChangeAt, offer[isWaiting ? "startTime" : "endTime"].toInt());
        Value card = data().csv.getGameShopByShopId(int(offer["shopId"].toInt()));
        if (isWaiting || isHidden(card, true)) continue;
        card.set("offer", offer);
        if (field == "chargeCountInfo" || offer.has("count"))
          card.set("left", offer["count"].toInt());
        cards.push(card);
      }
    if (nextChangeAt == INT64_MAX) return;
    showCountdown(part<Label>("Text_change"), nextChangeAt, [this] {
      data().shop.updataActive();
      refresh();
    });
  }

  static void addMonthCard(Value& cards) {
    if (config().onlyFishGame) return;
    Value card = ShopData::getMonthCard();
    card.set("items", itemsOf(data().player.getPlayer()["monthCardInfo"]["dayGrowId"],
                              data().player.getPlayer()["monthCardInfo"]["dayGrowValue"]));
    cards.push(card);
  }

  void fillCard(const Row& row, const Value& card) {
    row.setText("Text_name", card["name"], 200);
    setGoodsButton(row.part<Button>("Button_buy"), card);
    if (card.has("offer"))
      fillOffer(row, card["offer"], card);
    else if (card.has("items"))
      fillMonthCard(row, card);
    else
      fillGoods(row, card);
  }

  void fillOffer(const Row& row, const Value& offer, const Value& goods) const {
    row.setText("Text_info",
                sells(Grow::GOLD) ? goldOfferText(offer) : diamondOfferText(offer, goods));
    const std::string remainingText = goods.has("left")   ? "剩余" + goods["left"].toText() + "次 "
                                      : sells(Grow::GOLD) ? "不限次 "
                                                          : "";
    showCountdown(row.part<Label>("Text_bonus"), offer["endTime"].toInt(), {},
                  [remainingText](int64_t seconds) {
                    return remainingText + timeText(seconds, TimeStyle::Parts);
                  });
    row.part<Button>("Button_buy").setBright(!goods.has("left") || goods["left"].toInt() > 0);
  }

  static void fillMonthCard(const Row& row, const Value& card) {
    constexpr int kOneYuan = 100;
    if (const int64_t bonus = bonusOf(card); bonus > 0)
      row.setText("Text_name", card["name"].toText() + " 赠" + amountText(bonus) + "金币", 200);
    row.fillPanel("Panel_items", "Panel_item", card["items"], showItem);
    row.setText("Text_bonus", card["price"] == kOneYuan ? "" : "每天都可领取以上奖励哦", 200);
  }

  void fillGoods(const Row& row, const Value& card) const {
    showCornerLabel(row, card["mark"].toInt());
    row.setShown("Panel_double",
                 data().shop.checkFirstChargeDoubleGoods(int(card["shopId"].toInt())));
    if (card.has("icon"))
      row.setPicture("Image_icon", "shop/" + card["icon"].toText() + ".png");
    else
      showItemIcon(row.part<Sprite>("Image_icon"),
                   int(data().csv.getShopInfoGrowId(card)["growId"].toInt()));
    const int64_t bonus = bonusOf(card);
    if (bonus > 0)
      row.setText("Text_bonus", "赠" + amountText(bonus) + (sells(Grow::GOLD) ? "金币" : "钻石"));
  }
};

}  // namespace

REGISTER_VIEW(GoodsPage);
