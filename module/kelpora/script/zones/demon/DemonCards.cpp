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

constexpr const char* kCards = "fish_card_info";

// Stores how often the player has done this. The steps of the guide depend on it.
Room::Handler counts(const char* reply, const char* field, int growId) {
  return {reply, [field, growId](Room& room, const Value& record) {
            if (room.ownSeat() && resultCode(record) == 0 && record.has(field))
              room.ownSeat()->setItem(growId, record[field].toInt());
          }};
}

const bool handlers = Room::addHandlers({
    storeReply(kCards),
    storeItemTotals(kCards),
    counts("fish_card_lottery", "alreadyLotteryCount", Grow::SeaMonsterCaveChouCount),
    counts("fish_card_exchange", "alreadyCardExchangeCount", Grow::SeaMonsterCaveChangeCount),
    counts("fish_card_get_award", "alreadyGetAwardCount", Grow::SeaMonsterCaveGetAwardCount),
});

int64_t owned(int growId) { return data().player.grow(growId); }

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
constexpr int kBack = 0, kNoCard = Grow::Omnipotent_card;

class Cards : public ZonePage {
 public:
  Cards() : ZonePage("kelpora/res/zones/demon/Cards.csb", kCards) {}

 private:
  void build() override {
    tabs({"Button_left", "Button_right"}, [this](size_t tab) {
      isExchange_ = tab == 1;
      chosen_ = 0;
      refresh();
    });
    click("Button_rule", SoundCue::Open, [] { showZoneRules("SeaMonsterCaveRule"); });
    click("Button_chou1", SoundCue::Open, [this] { drawLots(1); });
    click("Button_chou2", SoundCue::Open, [this] { drawLots(10); });
    click("Button_change", SoundCue::Open, [this] { exchange(); });
  }

  void show() override {
    fillPanel(
        "Panel_sets", "Panel_set", info()["cardGroups"],
        [this](Row row, const Value& set) { showSet(row, set); }, 6);
    setShown("Panel_draw", !isExchange_);
    setShown("Panel_exchange", isExchange_);
    isExchange_ ? showExchange() : showPools();
    guide();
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
    int64_t missing = 0, cost = 0;
    bool mustCatch = false;
    for (const Value& id : set["cardIds"]) {
      const int card = int(id.toInt());
      if (owned(card)) continue;
      ++missing;
      cost += priceOf(card);
      mustCatch |= card == Grow::Hu_card;
    }
    const bool isComplete = !missing && !set["cardIds"].empty(), isBought = cost > 0 && !mustCatch;
    row.fillPanel(
        "Panel_cards", "Panel_card", set["cardIds"],
        [this](Row cell, const Value& card) { showCard(cell, int(card.toInt())); }, 6);
    row.fillPanel("Panel_award", "Panel_item",
                  firstFew(itemsOf(set["addGrowId"], set["addGrowValue"]), 1), showItem);
    showPrice(row, "Text_cost", isBought ? "消耗万能牌：" + std::to_string(cost) : "",
              priceIn(Grow::Omnipotent_card, cost));
    for (const char* mark : {"Panel_complete", "Skeleton_complete"}) row.setShown(mark, isComplete);
    row.setText("Button_getAward", isBought ? "兑换领取" : "领取");
    row.setEnabled("Button_getAward", isComplete || isBought);
    row.click("Button_getAward", SoundCue::Open, [this, group = row.index + 1, isBought] {
      trade({.request = "fish_card_get_award",
             .record = {{"groupId", group}, {"useExchange", isBought}}});
    });
  }

  void showCard(const Row& cell, int card) {
    constexpr int64_t kMost = 99;
    cell.setPicture("Image_paiIcon", faceOf(card));
    cell.setText("Text_count", atMostText(owned(card), kMost));
    cell.part("Image_paiIcon").setOpacity(owned(card) ? 255 : 130);
    cell.setShown("Panel_missing", !owned(card));
    cell.setChosen(card == chosen_);
    if (isExchange_ && card != chosen_)
      cell.click(SoundCue::Open, [this, card] {
        chosen_ = card;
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
          row.setChosen(row.index == pool_);
          row.click(SoundCue::Open, [this, index = row.index] {
            pool_ = index;
            refresh();
          });
        },
        6);
    Value cards = Value::list();
    for (const int card : poolOf(pools[pool_]["warehouseType"]).cards) cards.push(card);
    fillPanel(
        "Panel_Pai", "Image_pai",
        !cards.empty() ? cards : Value::list({kBack, kBack, kBack, kBack}),
        [](Row row, const Value& card) {
          dynamic_cast<Sprite&>(row.node).setPicture(faceOf(int(card.toInt())));
        },
        8);
    setPicture("Image_drawn", faceOf(kBack));
    setText("Text_drawCost", "每次抽牌花费" + pools[pool_]["lotteryCardCost"].toText() + "妖麟");
  }

  void drawLots(int64_t count) {
    const Value& pool = info()["lotteryCardCosts"][pool_];
    if (!pool) return newTip("数据异常，请重新打开界面或者重新登录");
    trade({.request = "fish_card_lottery",
           .record = {{"count", count}, {"warehouseType", pool["warehouseType"]}},
           .price = priceIn(Grow::DemonLin_ID, pool["lotteryCardCost"].toInt() * count),
           .tooFew = "妖鳞数量不足，赶紧去打鱼吧！"},
          [this](const Value& reply, const Over& over) { turnOver(reply, over); });
  }

  // Shows random cards, one after the other, and then the first card that was drawn.
  void turnOver(const Value& reply, const Over& over) {
    constexpr double kFace = 0.1, kSeen = 0.5;
    constexpr int kFaces = 14;
    int drawn = 0;
    for (const Value& item : wonItems(reply))
      if (!drawn && item["value"].toInt() > 0) drawn = int(item["growId"].toInt());
    if (isExchange_ || !drawn) return over();
    const auto face = [this](int card) { setPicture("Image_drawn", faceOf(card)); };
    part("Image_drawn")
        .runAction(
            sequence(repeat(sequence(wait(kFace), call([face] {
                                       face(randomBetween<int>(Grow::East_card, Grow::White_card));
                                     })),
                            kFaces),
                     wait(kFace), call([face, drawn] { face(drawn); }), wait(kSeen), call(over)));
  }

  // --- Exchanging wild cards for other cards ---

  void showExchange() {
    const int64_t price = priceOf(chosen_), wild = owned(Grow::Omnipotent_card);
    showCounts(*this, "Panel_wild", "Panel_count", {Grow::Omnipotent_card});
    setPicture("Image_chosenCard", faceOf(chosen_ ? chosen_ : kNoCard));
    setEnabled("Button_change", wild > 0 && (!chosen_ || price > 0));
    // Keeps the number that the player has chosen, unless the offer has changed.
    const std::pair offer{chosen_, price > 0 ? int(wild / price) : 0};
    if (std::exchange(offer_, offer) == offer) return;
    chooseCount(part("Panel_number"), offer.second, offer.second, [this, price](int count) {
      constexpr Color kPrice{255, 242, 148}, kNever{255, 138, 106};
      count_ = count;
      const bool isNever = chosen_ == Grow::Hu_card;
      setText("Text_costWord",
              isNever     ? "不可兑换，捕获boss有几率获得"
              : price > 0 ? "需要消耗" + std::to_string(price * std::max(count, 1)) + "个万能牌"
                          : "",
              290);
      part<Label>("Text_costWord").setTextColor(isNever ? kNever : kPrice);
    });
  }

  void exchange() {
    if (!chosen_) return newTip("请先从左边的牌库中选择要兑换的牌");
    const std::string name = itemName(chosen_),
                      cost = std::to_string(priceOf(chosen_) * std::max(count_, 1));
    if (!count_) return newTip("兑换1个" + name + "需要" + cost + "个万能牌");
    const auto send = [this, card = chosen_, count = count_] {
      trade({.request = "fish_card_exchange", .record = {{"cardGrowId", card}, {"count", count}}});
    };
    if (!owned(Grow::SeaMonsterCaveChangeCount)) return send();  // the guide explains it
    newDialog(*this, "是否使用" + cost + "个万能牌兑换" + std::to_string(count_) + "个" + name,
              send);
  }

  // --- The guide: draw three cards, complete a set with a wild card, claim its reward ---

  // The guide starts only if the player can pay for all of its steps.
  bool canDraw(int64_t times) const {
    const int64_t cost = info()["lotteryCardCosts"][pool_]["lotteryCardCost"].toInt();
    return cost > 0 && owned(Grow::DemonLin_ID) >= cost * times;
  }
  bool canExchange() const {
    for (const Value& set : info()["cardGroups"])
      for (const Value& card : set["cardIds"])
        if (const int first = int(card.toInt()); !owned(first))  // the guide leads to this card
          return priceOf(first) > 0 && owned(Grow::Omnipotent_card) >= priceOf(first);
    return false;
  }

  void guide() {
    constexpr int kDraws = 3;
    if (!isRunning()) return refresh();  // the window is still opening: try again later
    const int64_t draws = owned(Grow::SeaMonsterCaveChouCount),
                  exchanges = owned(Grow::SeaMonsterCaveChangeCount),
                  claims = owned(Grow::SeaMonsterCaveGetAwardCount);
    const Value now = Value::list({draws, exchanges, claims, isExchange_, chosen_});
    const Value before = std::exchange(choice(), now);  // kept, so that no step is repeated
    if (before == now) return;
    if (before && !before[2].toInt() && claims)
      showGuide(KelporaDef::End_SeaMonsterCave);
    else if (draws < kDraws && canDraw(kDraws - draws))
      showGuide(KelporaDef::FirstChou_SeaMonsterCave);
    else if (draws == kDraws && !exchanges && canExchange())
      showGuide(!isExchange_ ? KelporaDef::FirstChange_SeaMonsterCave
                : !chosen_   ? KelporaDef::SecondChange_SeaMonsterCave
                             : KelporaDef::ThirdChange_SeaMonsterCave);
    else if (draws == kDraws && exchanges == 1 && !claims)
      showGuide(KelporaDef::FirstGet_SeaMonsterCave);
  }

  size_t pool_ = 0;
  bool isExchange_ = false;
  int chosen_ = 0;  // the card that the player wants
  int count_ = 0;
  std::pair<int, int> offer_{-1, 0};  // this card, and the highest possible number
};
const bool cards = addZonePage<Cards>("popupSeaMonsterCave", {1, "花牌收集", canDrawCards});

}  // namespace
