// The cards of the sea monster's cave: sixteen fish cards in four sets. The player draws cards for
// the sea monster's scales, and wild cards replace missing ones. For a complete set he claims a
// reward.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/CountSlider.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/def/KelporaDef.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/demon/Cave.h"
#include "module/public/script/utils/Random.h"

namespace {

constexpr const char* kCardsRequest = "fish_card_info";

// Stores how often the player has done this. The steps of the guide depend on it.
Room::Handler storeCount(const char* replyName, const char* field, int growId) {
  return {replyName, [field, growId](Room& room, const Value& reply) {
            if (room.ownSeat() && resultCode(reply) == 0 && reply.has(field))
              room.ownSeat()->setItem(growId, reply[field].toInt());
          }};
}

const bool handlers = Room::addHandlers({
    storeReply(kCardsRequest),
    storeItemTotals(kCardsRequest),
    storeCount("fish_card_lottery", "alreadyLotteryCount", Grow::SeaMonsterCaveChouCount),
    storeCount("fish_card_exchange", "alreadyCardExchangeCount", Grow::SeaMonsterCaveChangeCount),
    storeCount("fish_card_get_award", "alreadyGetAwardCount", Grow::SeaMonsterCaveGetAwardCount),
});

int64_t ownedAmount(int growId) { return data().player.grow(growId); }

// A pool from which cards are drawn. If `cards` is empty, it contains all of them.
struct Pool {
  int type;
  const char* name;
  std::vector<int> cards;
};
const Pool& poolOf(const Value& type) {
  static const std::vector<Pool> kPools{{10, "随机牌", {}},
                                        {20, "四季牌", {1001305, 1001306, 1001307, 1001308}},
                                        {30, "君子牌", {1001309, 1001310, 1001311, 1001312}},
                                        {40, "三元牌", {1001313, 1001314, 1001315}}};
  const auto found = std::ranges::find(kPools, type.toInt(), &Pool::type);
  return found == kPools.end() ? kPools.front() : *found;
}

std::string faceOf(int card) {
  return "kelpora/res/img/kelpora/popup/seaMonsterCave/paimian_" + std::to_string(card) + ".png";
}
constexpr int kCardBack = 0, kNoCard = Grow::Omnipotent_card;

class Cards : public ZonePage {
 public:
  Cards() : ZonePage("kelpora/res/zones/demon/Cards.csb", kCardsRequest) {}

 private:
  void build() override {
    setTabs({"Button_left", "Button_right"}, [this](size_t tab) {
      isExchangeTab_ = tab == 1;
      chosenCard_ = 0;
      refresh();
    });
    click("Button_rule", SoundCue::Open, [] { showZoneRules("SeaMonsterCaveRule"); });
    click("Button_chou1", SoundCue::Open, [this] { drawCards(1); });
    click("Button_chou2", SoundCue::Open, [this] { drawCards(10); });
    click("Button_change", SoundCue::Open, [this] { exchange(); });
  }

  void show() override {
    fillPanel(
        "Panel_sets", "Panel_set", info()["cardGroups"],
        [this](Row row, const Value& set) { showSet(row, set); }, 6);
    setShown("Panel_draw", !isExchangeTab_);
    setShown("Panel_exchange", isExchangeTab_);
    isExchangeTab_ ? showExchange() : showPools();
    showGuideStep();
  }

  // --- The sets ---

  // The price of a card in wild cards, or 0 if the player can only get it with a catch.
  int64_t priceOf(int card) const {
    if (card == Grow::Hu_card) return 0;
    for (const Value& price : info()["exchangePercents"])
      if (price["cardGrowId"] == card) return price["needUniversalCardNum"].toInt();
    return 0;
  }

  void showSet(const Row& row, const Value& set) {
    int64_t missingCards = 0, cost = 0;
    bool mustCatch = false;
    for (const Value& id : set["cardIds"]) {
      const int card = int(id.toInt());
      if (ownedAmount(card)) continue;
      ++missingCards;
      cost += priceOf(card);
      mustCatch |= card == Grow::Hu_card;
    }
    const bool isComplete = !missingCards && !set["cardIds"].empty(),
               canBuyMissing = cost > 0 && !mustCatch;
    row.fillPanel(
        "Panel_cards", "Panel_card", set["cardIds"],
        [this](Row cell, const Value& card) { showCard(cell, int(card.toInt())); }, 6);
    row.fillPanel("Panel_award", "Panel_item",
                  firstFew(itemsOf(set["addGrowId"], set["addGrowValue"]), 1), showItem);
    showPrice(row, "Text_cost", canBuyMissing ? "消耗万能牌：" + std::to_string(cost) : "",
              priceIn(Grow::Omnipotent_card, cost));
    for (const char* mark : {"Panel_complete", "Skeleton_complete"}) row.setShown(mark, isComplete);
    row.setText("Button_getAward", canBuyMissing ? "兑换领取" : "领取");
    row.setEnabled("Button_getAward", isComplete || canBuyMissing);
    row.click("Button_getAward", SoundCue::Open, [this, groupId = row.index + 1, canBuyMissing] {
      trade({.request = "fish_card_get_award",
             .record = {{"groupId", groupId}, {"useExchange", canBuyMissing}}});
    });
  }

  void showCard(const Row& cell, int card) {
    constexpr int64_t kMaxCount = 99;
    cell.setPicture("Image_paiIcon", faceOf(card));
    cell.setText("Text_count", atMostText(ownedAmount(card), kMaxCount));
    cell.part("Image_paiIcon").setOpacity(ownedAmount(card) ? 255 : 130);
    cell.setShown("Panel_missing", !ownedAmount(card));
    cell.setChosen(card == chosenCard_);
    if (isExchangeTab_ && card != chosenCard_)
      cell.click(SoundCue::Open, [this, card] {
        chosenCard_ = card;
        refresh();
      });
  }

  // --- Drawing ---

  void showPools() {
    const Value& pools = info()["lotteryCardCosts"];
    showCounts(*this, "Panel_scales", "Panel_count", {Grow::DemonLin_ID});
    fillPanel(
        "Panel_pools", "Panel_pool", pools,
        [this](Row row, const Value& pool) {
          row.setText("Text_typeDec", poolOf(pool["warehouseType"]).name);
          row.setChosen(row.index == poolIndex_);
          row.click(SoundCue::Open, [this, index = row.index] {
            poolIndex_ = index;
            refresh();
          });
        },
        6);
    Value cards = Value::list();
    for (const int card : poolOf(pools[poolIndex_]["warehouseType"]).cards) cards.push(card);
    fillPanel(
        "Panel_Pai", "Image_pai",
        !cards.empty() ? cards : Value::list({kCardBack, kCardBack, kCardBack, kCardBack}),
        [](Row row, const Value& card) {
          dynamic_cast<Sprite&>(row.node).setPicture(faceOf(int(card.toInt())));
        },
        8);
    setPicture("Image_drawn", faceOf(kCardBack));
    setText("Text_drawCost",
            "每次抽牌花费" + pools[poolIndex_]["lotteryCardCost"].toText() + "妖麟");
  }

  void drawCards(int64_t count) {
    const Value& pool = info()["lotteryCardCosts"][poolIndex_];
    if (!pool) return newTip("数据异常，请重新打开界面或者重新登录");
    trade({.request = "fish_card_lottery",
           .record = {{"count", count}, {"warehouseType", pool["warehouseType"]}},
           .price = priceIn(Grow::DemonLin_ID, pool["lotteryCardCost"].toInt() * count),
           .tooFew = "妖鳞数量不足，赶紧去打鱼吧！"},
          [this](const Value& reply, const Done& done) { showDraw(reply, done); });
  }

  // Shows random cards, one after the other, and then the first card that was drawn.
  void showDraw(const Value& reply, const Done& done) {
    constexpr double kFaceSeconds = 0.1, kResultSeconds = 0.5;
    constexpr int kRandomFaces = 14;
    int drawnCard = 0;
    for (const Value& item : wonItems(reply))
      if (!drawnCard && item["value"].toInt() > 0) drawnCard = int(item["growId"].toInt());
    if (isExchangeTab_ || !drawnCard) return done();
    const auto showFace = [this](int card) { setPicture("Image_drawn", faceOf(card)); };
    part("Image_drawn")
        .runAction(sequence(
            repeat(sequence(wait(kFaceSeconds), call([showFace] {
                              showFace(randomBetween<int>(Grow::East_card, Grow::White_card));
                            })),
                   kRandomFaces),
            wait(kFaceSeconds), call([showFace, drawnCard] { showFace(drawnCard); }),
            wait(kResultSeconds), call(done)));
  }

  // --- Exchanging wild cards for other cards ---

  void showExchange() {
    const int64_t price = priceOf(chosenCard_), wildCards = ownedAmount(Grow::Omnipotent_card);
    showCounts(*this, "Panel_wild", "Panel_count", {Grow::Omnipotent_card});
    setPicture("Image_chosenCard", faceOf(chosenCard_ ? chosenCard_ : kNoCard));
    setEnabled("Button_change", wildCards > 0 && (!chosenCard_ || price > 0));
    // Keeps the number that the player has chosen, unless the offer has changed.
    const std::pair offer{chosenCard_, price > 0 ? int(wildCards / price) : 0};
    if (std::exchange(shownOffer_, offer) == offer) return;
    chooseCount(part("Panel_number"), offer.second, offer.second, [this, price](int count) {
      constexpr Color kPriceColor{255, 242, 148}, kCatchOnlyColor{255, 138, 106};
      exchangeCount_ = count;
      const bool isCatchOnly = chosenCard_ == Grow::Hu_card;
      setText("Text_costWord",
              isCatchOnly ? "不可兑换，捕获boss有几率获得"
              : price > 0 ? "需要消耗" + std::to_string(price * std::max(count, 1)) + "个万能牌"
                          : "",
              290);
      part<Label>("Text_costWord").setTextColor(isCatchOnly ? kCatchOnlyColor : kPriceColor);
    });
  }

  void exchange() {
    if (!chosenCard_) return newTip("请先从左边的牌库中选择要兑换的牌");
    const std::string name = itemName(chosenCard_),
                      cost = std::to_string(priceOf(chosenCard_) * std::max(exchangeCount_, 1));
    if (!exchangeCount_) return newTip("兑换1个" + name + "需要" + cost + "个万能牌");
    const auto send = [this, card = chosenCard_, count = exchangeCount_] {
      trade({.request = "fish_card_exchange", .record = {{"cardGrowId", card}, {"count", count}}});
    };
    if (!ownedAmount(Grow::SeaMonsterCaveChangeCount)) return send();  // the guide explains it
    newDialog(*this,
              "是否使用" + cost + "个万能牌兑换" + std::to_string(exchangeCount_) + "个" + name,
              send);
  }

  // --- The guide: draw three cards, complete a set with a wild card, claim its reward ---

  // The guide starts only if the player can pay for all of its steps.
  bool canDraw(int64_t times) const {
    const int64_t cost = info()["lotteryCardCosts"][poolIndex_]["lotteryCardCost"].toInt();
    return cost > 0 && ownedAmount(Grow::DemonLin_ID) >= cost * times;
  }
  bool canExchange() const {
    for (const Value& set : info()["cardGroups"])
      for (const Value& card : set["cardIds"])
        // The guide leads to this card.
        if (const int firstMissing = int(card.toInt()); !ownedAmount(firstMissing))
          return priceOf(firstMissing) > 0 &&
                 ownedAmount(Grow::Omnipotent_card) >= priceOf(firstMissing);
    return false;
  }

  void showGuideStep() {
    constexpr int kGuideDraws = 3;
    if (!isRunning()) return refresh();  // the window is still opening: try again later
    const int64_t draws = ownedAmount(Grow::SeaMonsterCaveChouCount),
                  exchanges = ownedAmount(Grow::SeaMonsterCaveChangeCount),
                  claims = ownedAmount(Grow::SeaMonsterCaveGetAwardCount);
    const Value state = Value::list({draws, exchanges, claims, isExchangeTab_, chosenCard_});
    const Value previous = std::exchange(choice(), state);  // kept, so that no step is repeated
    if (previous == state) return;
    if (previous && !previous[2].toInt() && claims)
      showGuide(KelporaDef::End_SeaMonsterCave);
    else if (draws < kGuideDraws && canDraw(kGuideDraws - draws))
      showGuide(KelporaDef::FirstChou_SeaMonsterCave);
    else if (draws == kGuideDraws && !exchanges && canExchange())
      showGuide(!isExchangeTab_ ? KelporaDef::FirstChange_SeaMonsterCave
                : !chosenCard_  ? KelporaDef::SecondChange_SeaMonsterCave
                                : KelporaDef::ThirdChange_SeaMonsterCave);
    else if (draws == kGuideDraws && exchanges == 1 && !claims)
      showGuide(KelporaDef::FirstGet_SeaMonsterCave);
  }

  size_t poolIndex_ = 0;
  bool isExchangeTab_ = false;
  int chosenCard_ = 0;  // the card that the player wants
  int exchangeCount_ = 0;
  std::pair<int, int> shownOffer_{-1, 0};  // this card, and the highest possible number
};
const bool cards = addZonePage<Cards>("popupSeaMonsterCave", {1, "花牌收集", canDrawCards});

}  // namespace
