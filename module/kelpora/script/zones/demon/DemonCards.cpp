// The cards of the sea monster's cave: sixteen fish cards in four sets. The player draws cards for
// the sea monster's scales, and wild cards replace missing ones. For a complete set he claims a
// reward.
#include "module/game/def/Grow.h"
#include "module/hall2/script/component/CountSlider.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/Tables.h"
#include "module/kelpora/script/guides/Guide.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/demon/DemonCave.h"
#include "module/public/script/utils/Random.h"

namespace {

// This name ties the stored reply to the page: the handlers below store it, and storedReply() in
// the page reads it.
constexpr const char* kCardsRequest = "fish_card_info";

// Stores how often the player has done this. The steps of the guide depend on it.
Room::Handler storeCount(const char* replyName, const char* field, int growId) {
  // The count is kept like an item count, so ownedAmount() can read it. Failed replies and replies
  // without the field leave the old count. `field` is kept as a bare pointer and must outlive the
  // handler, as a string literal does.
  return {replyName, [field, growId](Room& room, const Value& reply) {
            if (room.ownSeat() && resultCode(reply) == 0 && reply.has(field))
              room.ownSeat()->setItemCount(growId, reply[field].toInt());
          }};
}

const bool areHandlersAdded = Room::addHandlers({
    storeReply(kCardsRequest),
    storeItemTotals(kCardsRequest),
    storeCount("fish_card_lottery", "alreadyLotteryCount", Grow::SeaMonsterCaveChouCount),
    storeCount("fish_card_exchange", "alreadyCardExchangeCount", Grow::SeaMonsterCaveChangeCount),
    storeCount("fish_card_get_award", "alreadyGetAwardCount", Grow::SeaMonsterCaveGetAwardCount),
});

int64_t ownedAmount(int growId) { return data().player.count(growId); }

// A pool from which cards are drawn. If `cardIds` is empty, it contains all of them.
struct Pool {
  // Compared with the warehouseType of the server's pools.
  int type;
  const char* name;
  std::vector<int> cardIds;
};
// An unknown type gets the first pool instead of failing: 20 gives 四季牌, 99 gives 随机牌. The table is
// static, so the returned reference stays valid.
const Pool& poolOf(const Value& type) {
  static const std::vector<Pool> kPools{{10, "随机牌", {}},
                                        {20, "四季牌", {1001305, 1001306, 1001307, 1001308}},
                                        {30, "君子牌", {1001309, 1001310, 1001311, 1001312}},
                                        {40, "三元牌", {1001313, 1001314, 1001315}}};
  const auto found = std::ranges::find(kPools, type.toInt(), &Pool::type);
  return found == kPools.end() ? kPools.front() : *found;
}

std::string cardPicture(int cardId) {
  return "kelpora/res/img/kelpora/popup/seaMonsterCave/paimian_" + std::to_string(cardId) + ".png";
}
// Neither is a card to choose: 0 leads to the picture paimian_0.png, and the wild card's picture
// fills the exchange panel while no card is chosen.
constexpr int kCardBackId = 0, kPlaceholderCardId = Grow::Omnipotent_card;

// The left tab draws cards, the right one exchanges wild cards, and the sets are shown on both.
// Presses change the fields at the end of the class and call refresh(); show() derives the whole
// display from these fields, the stored reply and the owned items. Requests go out through
// trade().
class Cards : public ZonePage {
 public:
  Cards() : ZonePage("kelpora/res/zones/demon/Cards.csb", kCardsRequest) {}

 private:
  void build() override {
    setTabs({"Button_left", "Button_right"}, [this](size_t tab) {
      isExchangeTab_ = tab == 1;
      // A choice doesn't survive a change of tab, so the exchange tab opens without a chosen card.
      chosenCardId_ = 0;
      refresh();
    });
    click("Button_rule", SoundCue::Open, [] { showZoneRules("SeaMonsterCaveRule"); });
    click("Button_chou1", SoundCue::Open, [this] { drawCards(1); });
    click("Button_chou2", SoundCue::Open, [this] { drawCards(10); });
    click("Button_change", SoundCue::Open, [this] { exchange(); });
  }

  void show() override {
    fillPanel(
        "Panel_sets", "Panel_set", storedReply()["cardGroups"],
        [this](Row row, const Value& set) { showSet(row, set); }, 6);
    setShown("Panel_draw", !isExchangeTab_);
    setShown("Panel_exchange", isExchangeTab_);
    isExchangeTab_ ? showExchange() : showPools();
    showGuideStep();
  }

  // --- The sets ---

  // The price of a card in wild cards, or 0 if the player can only get it with a catch.
  int64_t wildCardPrice(int cardId) const {
    // Tested before the price table, so this card has no price even if the server lists one. A
    // card that the table lacks also gets 0, and callers treat 0 as not for sale.
    if (cardId == Grow::Hu_card) return 0;
    for (const Value& price : storedReply()["exchangePercents"])
      if (price["cardGrowId"] == cardId) return price["needUniversalCardNum"].toInt();
    return 0;
  }

  // Adds up the wild cards that would replace all missing cards. If two cards are missing at
  // prices 3 and 5, the cost is 8 and the button offers the exchange. If Hu_card is among the
  // missing ones, wild cards can't complete the set, whatever the others cost.
  void showSet(const Row& row, const Value& set) {
    int64_t missingCardCount = 0, cost = 0;
    bool needsCaughtCard = false;
    for (const Value& id : set["cardIds"]) {
      const int cardId = int(id.toInt());
      // One copy is enough; further copies change nothing for the set.
      if (ownedAmount(cardId)) continue;
      ++missingCardCount;
      cost += wildCardPrice(cardId);
      needsCaughtCard |= cardId == Grow::Hu_card;
    }
    // The test for an empty list matters: a set without cards has none missing and would otherwise
    // count as complete.
    const bool isComplete = !missingCardCount && !set["cardIds"].empty(),
               acceptsWildCards = cost > 0 && !needsCaughtCard;
    row.fillPanel(
        "Panel_cards", "Panel_card", set["cardIds"],
        [this](Row cell, const Value& cardId) { showCard(cell, int(cardId.toInt())); }, 6);
    row.fillPanel("Panel_award", "Panel_item",
                  firstFew(itemsOf(set["addGrowId"], set["addGrowValue"]), 1), showItem);
    showPrice(row, "Text_cost", acceptsWildCards ? "消耗万能牌：" + std::to_string(cost) : "",
              priceIn(Grow::Omnipotent_card, cost));
    for (const char* mark : {"Panel_complete", "Skeleton_complete"}) row.setShown(mark, isComplete);
    row.setText("Button_getAward", acceptsWildCards ? "兑换领取" : "领取");
    row.setEnabled("Button_getAward", isComplete || acceptsWildCards);
    // Rows count from 0 but the groups of the request from 1, so the first row sends groupId 1.
    // useExchange is false for a complete set, which needs no wild cards.
    row.click("Button_getAward", SoundCue::Open, [this, groupId = row.index + 1, acceptsWildCards] {
      trade({.request = "fish_card_get_award",
             .requestFields = {{"groupId", groupId}, {"useExchange", acceptsWildCards}}});
    });
  }

  void showCard(const Row& cell, int cardId) {
    constexpr int64_t kMaxCount = 99;
    cell.setPicture("Image_paiIcon", cardPicture(cardId));
    cell.setText("Text_count", atMostText(ownedAmount(cardId), kMaxCount));
    cell.part("Image_paiIcon").setOpacity(ownedAmount(cardId) ? 255 : 130);
    cell.setShown("Panel_missing", !ownedAmount(cardId));
    cell.setChosen(cardId == chosenCardId_);
    // Cards can be chosen only on the exchange tab. The refresh moves the highlight and shows the
    // price of the new choice.
    if (isExchangeTab_ && cardId != chosenCardId_)
      cell.click(SoundCue::Open, [this, cardId] {
        chosenCardId_ = cardId;
        refresh();
      });
  }

  // --- Drawing ---

  void showPools() {
    // The order of the pools in the reply matters: poolIndex_ is a row's index and also the
    // position in this list, here, in drawCards() and in canDraw().
    const Value& pools = storedReply()["lotteryCardCosts"];
    showOwnedCounts(*this, "Panel_scales", "Panel_count", {Grow::DemonLin_ID});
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
    // Shows which cards the chosen pool can give. The random pool has no list of its own, so four
    // card backs stand for it.
    Value cardIds = Value::list();
    for (const int cardId : poolOf(pools[poolIndex_]["warehouseType"]).cardIds)
      cardIds.push(cardId);
    fillPanel(
        "Panel_Pai", "Image_pai",
        !cardIds.empty() ? cardIds
                         : Value::list({kCardBackId, kCardBackId, kCardBackId, kCardBackId}),
        [](Row row, const Value& cardId) {
          dynamic_cast<Sprite&>(row.node).setPicture(cardPicture(int(cardId.toInt())));
        },
        8);
    // Turns the drawn card face down again, so the result of a draw is visible only until the next
    // refresh on this tab.
    setPicture("Image_drawn", cardPicture(kCardBackId));
    setText("Text_drawCost",
            "每次抽牌花费" + pools[poolIndex_]["lotteryCardCost"].toText() + "妖麟");
  }

  void drawCards(int64_t count) {
    // Looked up at the press, not when the button was set up, so the pool chosen last is used.
    // Without a matching pool there is no price and no type to send, so only a tip appears.
    const Value& pool = storedReply()["lotteryCardCosts"][poolIndex_];
    if (!pool) return newTip("数据异常，请重新打开界面或者重新登录");
    // The price covers all draws together: if one costs 500 scales, ten need 5000.
    trade({.request = "fish_card_lottery",
           .requestFields = {{"count", count}, {"warehouseType", pool["warehouseType"]}},
           .price = priceIn(Grow::DemonLin_ID, pool["lotteryCardCost"].toInt() * count),
           .tooFewText = "妖鳞数量不足，赶紧去打鱼吧！"},
          [this](const Value& reply, const Done& done) { animateDraw(reply, done); });
  }

  // Shows random cards, one after the other, and then the first card that was drawn.
  void animateDraw(const Value& reply, const Done& done) {
    // A whole animation takes 2 seconds: 14 random faces at 0.1 each, 0.1 before the result and
    // 0.5 to look at it.
    constexpr double kFaceSeconds = 0.1, kResultSeconds = 0.5;
    constexpr int kRandomFaces = 14;
    int drawnCardId = 0;
    // Takes the first item with a positive amount and ignores the rest, so ten draws also show a
    // single card.
    for (const Value& item : wonItems(reply))
      if (!drawnCardId && item["value"].toInt() > 0) drawnCardId = int(item["growId"].toInt());
    // `done` has to be called on each path. If the player has moved to the exchange tab meanwhile,
    // the drawing panel is hidden, so there is nothing to wait for; the same holds for a reply
    // without a card.
    if (isExchangeTab_ || !drawnCardId) return done();
    const auto showFace = [this](int cardId) { setPicture("Image_drawn", cardPicture(cardId)); };
    part("Image_drawn")
        .runAction(sequence(
            repeat(sequence(wait(kFaceSeconds), call([showFace] {
                              // Relies on a picture for each id from East_card to White_card,
                              // since any of them may come up.
                              showFace(randomBetween<int>(Grow::East_card, Grow::White_card));
                            })),
                   kRandomFaces),
            wait(kFaceSeconds), call([showFace, drawnCardId] { showFace(drawnCardId); }),
            wait(kResultSeconds), call(done)));
  }

  // --- Exchanging wild cards for other cards ---

  void showExchange() {
    const int64_t pricePerCard = wildCardPrice(chosenCardId_),
                  wildCardCount = ownedAmount(Grow::Omnipotent_card);
    showOwnedCounts(*this, "Panel_wild", "Panel_count", {Grow::Omnipotent_card});
    setPicture("Image_chosenCard", cardPicture(chosenCardId_ ? chosenCardId_ : kPlaceholderCardId));
    // Stays enabled while no card is chosen, so that a press can explain through exchange() what
    // to do first. A chosen card without a price disables it.
    setEnabled("Button_change", wildCardCount > 0 && (!chosenCardId_ || pricePerCard > 0));
    // Keeps the number that the player has chosen, unless the offer has changed.
    const std::pair cardAndMaxCount{chosenCardId_,
                                    pricePerCard > 0 ? int(wildCardCount / pricePerCard) : 0};
    // Stores the new pair and compares the old one in one step. With 17 wild cards and a price of
    // 5 the maximum is 3; an 18th wild card leaves it at 3 and the slider alone, but spending 5 of
    // 17 lowers it to 2 and sets the slider up again. The initial card -1 matches no choice, so
    // the first call gets through.
    if (std::exchange(shownCardAndMaxCount_, cardAndMaxCount) == cardAndMaxCount) return;
    setUpCountSlider(
        part("Panel_number"), cardAndMaxCount.second, cardAndMaxCount.second,
        [this, pricePerCard](int count) {
          constexpr Color kPriceColor{255, 242, 148}, kCatchOnlyColor{255, 138, 106};
          exchangeCount_ = count;
          const bool isCatchOnly = chosenCardId_ == Grow::Hu_card;
          // At a count of 0 the price of one card is shown, so the player learns what he is short
          // of: at a price of 5, counts 0 and 1 give 5, and 3 gives 15.
          setText("Text_costWord",
                  isCatchOnly ? "不可兑换，捕获boss有几率获得"
                  : pricePerCard > 0
                      ? "需要消耗" + std::to_string(pricePerCard * std::max(count, 1)) + "个万能牌"
                      : "",
                  290);
          part<Label>("Text_costWord").setTextColor(isCatchOnly ? kCatchOnlyColor : kPriceColor);
        });
  }

  // Goes from the missing choice to the missing wild cards, and only then to the exchange. A count
  // of 0 isn't sent; it shows the price of one card, which is why the cost is computed for at
  // least 1.
  void exchange() {
    if (!chosenCardId_) return newTip("请先从左边的牌库中选择要兑换的牌");
    const std::string name = itemName(chosenCardId_),
                      cost = std::to_string(wildCardPrice(chosenCardId_) *
                                            std::max(exchangeCount_, 1));
    if (!exchangeCount_) return newTip("兑换1个" + name + "需要" + cost + "个万能牌");
    // Card and count are copied, so a confirmed dialog sends exactly what its text names, even if
    // the fields have changed since.
    const auto sendExchange = [this, cardId = chosenCardId_, count = exchangeCount_] {
      trade({.request = "fish_card_exchange",
             .requestFields = {{"cardGrowId", cardId}, {"count", count}}});
    };
    // A stored count of 0 means the first exchange, which goes out without a dialog.
    if (!ownedAmount(Grow::SeaMonsterCaveChangeCount))
      return sendExchange();  // the guide explains it
    newDialog(*this,
              "是否使用" + cost + "个万能牌兑换" + std::to_string(exchangeCount_) + "个" + name,
              sendExchange);
  }

  // --- The guide: draw three cards, complete a set with a wild card, claim its reward ---

  // The guide starts only if the player can pay for all of its steps.
  bool canDraw(int64_t times) const {
    // A missing pool or price gives 0 and mustn't pass as free, hence the test for a positive
    // cost. At 500 scales a draw, three draws need 1500.
    const int64_t cost = storedReply()["lotteryCardCosts"][poolIndex_]["lotteryCardCost"].toInt();
    return cost > 0 && ownedAmount(Grow::DemonLin_ID) >= cost * times;
  }
  // The first missing card, in the order of the sets, decides alone: if it has no price or costs
  // too much, the answer is false even if a later one is affordable. With no card missing it is
  // false too.
  bool canExchange() const {
    for (const Value& set : storedReply()["cardGroups"])
      for (const Value& cardId : set["cardIds"])
        // The guide leads to this card.
        if (const int firstMissingCardId = int(cardId.toInt()); !ownedAmount(firstMissingCardId))
          return wildCardPrice(firstMissingCardId) > 0 &&
                 ownedAmount(Grow::Omnipotent_card) >= wildCardPrice(firstMissingCardId);
    return false;
  }

  // Called at the end of each show(), so it must cope with being repeated. The stored counts
  // select the step: after one draw, two more must be affordable; after exactly three draws comes
  // the exchange, then the claim. Someone with ten draws has passed the guide and sees none of
  // these steps.
  void showGuideStep() {
    constexpr int kGuideDraws = 3;
    if (!isRunning()) return refresh();  // the window is still opening: try again later
    const int64_t drawCount = ownedAmount(Grow::SeaMonsterCaveChouCount),
                  exchangeCount = ownedAmount(Grow::SeaMonsterCaveChangeCount),
                  claimCount = ownedAmount(Grow::SeaMonsterCaveGetAwardCount);
    // Contains the counts, the tab and the choice, because the exchange has a step of its own for
    // each of them: open the tab, choose the card, press the button.
    const Value guideState =
        Value::list({drawCount, exchangeCount, claimCount, isExchangeTab_, chosenCardId_});
    // Kept while the window is open, so that no step is repeated. [2] is its claimCount.
    const Value previousState = std::exchange(rememberedChoice(), guideState);
    // The same state means that its step has been handled already; without this return every
    // refresh would show it again.
    if (previousState == guideState) return;
    // The end appears only when the first claim happens while the state is remembered. Right after
    // opening there is no previous state, so old claims don't trigger it.
    if (previousState && !previousState[2].toInt() && claimCount)
      showGuide(KelporaDef::End_SeaMonsterCave);
    else if (drawCount < kGuideDraws && canDraw(kGuideDraws - drawCount))
      showGuide(KelporaDef::FirstChou_SeaMonsterCave);
    else if (drawCount == kGuideDraws && !exchangeCount && canExchange())
      showGuide(!isExchangeTab_  ? KelporaDef::FirstChange_SeaMonsterCave
                : !chosenCardId_ ? KelporaDef::SecondChange_SeaMonsterCave
                                 : KelporaDef::ThirdChange_SeaMonsterCave);
    else if (drawCount == kGuideDraws && exchangeCount == 1 && !claimCount)
      showGuide(KelporaDef::FirstGet_SeaMonsterCave);
  }

  size_t poolIndex_ = 0;
  bool isExchangeTab_ = false;
  int chosenCardId_ = 0;  // the card that the player wants
  // Set by the slider. 0 means that not even one card is affordable, or that none is chosen.
  int exchangeCount_ = 0;
  std::pair<int, int> shownCardAndMaxCount_{-1, 0};  // this card, and the highest possible number
};
// The pages of this window share its key and are ordered by number: the cards 1, the shop 2, the
// ranking 3, the treasures 4.
const bool isPageAdded = addZonePage<Cards>("popupSeaMonsterCave", {1, "花牌收集", canDrawCards});

}  // namespace
