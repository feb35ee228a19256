// The monkey king's fight against the sea, a card game. The player pays tokens to start it and
// opens one of two hands of cards. Each beaten sailor increases the great sage's score.
#include "module/game/data/PlayerSettings.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/monkey/Palace.h"
#include "module/kelpora/script/zones/monkey/SeaCards.h"

namespace {

constexpr const char* kGameRequest = "fish_monkey_fight_sea_info";

struct Sailor {
  const char* name;
  Color color;
};
// Types count from 1, so type 3 reads `kSailors[2]`. Any other number gives an empty name and the
// default color instead of a read outside the table.
Sailor sailor(int64_t type) {
  static constexpr Sailor kSailors[] = {{"虾兵", {0xFF, 0x90, 0x00}},
                                        {"蟹将", {0xFF, 0x51, 0x0C}},
                                        {"海龟法师", {0xFF, 0x1C, 0x1C}},
                                        {"鲨鱼炮手", {0xFF, 0x00, 0x5A}},
                                        {"章鱼统帅", {0xFF, 0x00, 0x9C}}};
  return type >= 1 && type <= int64_t(std::size(kSailors)) ? kSailors[type - 1] : Sailor{"", {}};
}
std::string sailorPicture(int64_t type) {
  return "kelpora/res/zones/monkey/sailor" + std::to_string(type) + ".png";
}

// --- Server messages ---

bool isStarted(const Value& gameInfo) { return gameInfo["fightSeaResultState"].toInt() != 0; }
// The state is also the kind of game: 0 is none and 2 the big one. The start handler below writes
// the type that was paid for into it. A sailor type or number that fits no game isn't caught here;
// dealHands() returns no cards for it.
SeaGame seaGameOf(const Value& gameInfo) {
  constexpr int kBigGame = 2;
  return {int(gameInfo["fightSeaResultSailorType"].toInt()),
          int(gameInfo["fightSeaResultSameNum"].toInt()),
          gameInfo["fightSeaResultState"] == kBigGame};
}

// Stores the game. If it is over, the saved cards are deleted.
void storeGame(const Value& gameInfo) {
  // Saved cards must not outlive their game. If the next game had the same sailor and the same
  // number, cardsFitGame() would accept them and the player would see the old hands again.
  if (!isStarted(gameInfo)) PlayerSettings::monkeySeaCards.set(data().player.getPlayerId(), "");
  data().zoneRecords.set(kGameRequest, gameInfo);
}

// The number of tokens in a list of items. If they are listed more than once, the first entry is
// used.
int64_t tokensIn(const Value& ids, const Value& counts, int64_t fallback) {
  for (const Value& item : itemsOf(ids, counts))
    if (item["growId"] == Grow::Monkey_Ling) return item["value"].toInt();
  return fallback;
}

const bool areHandlersAdded = Room::addHandlers({
    {kGameRequest,
     [](Room& room, const Value& reply) {
       if (SeatRecord* ownSeat = room.ownSeat()) {
         // The current count is the fallback, so a reply that lists no tokens leaves the count as
         // it is.
         const int64_t previousTokens = ownSeat->itemCount(Grow::Monkey_Ling);
         ownSeat->setItemCount(Grow::Monkey_Ling,
                               tokensIn(reply["growId"], reply["growValue"], previousTokens));
       }
       storeGame(reply);
     }},
    {"fish_monkey_fight_sea_start",
     [](Room&, const Value& reply) {
       if (resultCode(reply) != 0) return;
       Value gameInfo = data().zoneRecords.get(kGameRequest);
       // Only the state, the sailor and the number change. The prices and score tables that came
       // with `kGameRequest` stay in the record, where the page goes on reading them. The state
       // becomes the type of the game, which makes isStarted() true.
       gameInfo.set("fightSeaResultState", reply["fightSeaType"]);
       for (const char* field : {"fightSeaResultSailorType", "fightSeaResultSameNum"})
         gameInfo.set(field, reply[field]);
       storeGame(gameInfo);
     }},
    {"fish_monkey_fight_sea_open",
     [](Room&, const Value& reply) {
       if (resultCode(reply) != 0) return;
       Value gameInfo = data().zoneRecords.get(kGameRequest);
       // State 0 ends the game, so storeGame() deletes the saved cards, too. The sailor and the
       // number stay in the record, but the page takes the result from `result_`.
       gameInfo.set("fightSeaResultState", 0);
       storeGame(gameInfo);
     }},
});

// --- The page ---

class FightSea : public ZonePage {
 public:
  FightSea() : ZonePage("kelpora/res/zones/monkey/FightSea.csb", kGameRequest) {}

 private:
  void build() override {
    click("But_small", SoundCue::Open, [this] { startGame(1); });
    click("But_big", SoundCue::Open, [this] { startGame(2); });
    click("But_ok", SoundCue::Open, [this] {
      result_ = {};
      refresh();
    });
  }

  void show() override {
    // The page is in one of three states: a game is running, a result waits for But_ok, or a game
    // can be started. A running game wins over an old result, so Panel_result and Panel_start are
    // never shown together.
    if (isStarted(storedReply())) result_ = {};
    const bool hasResult = !result_.isNull(), canStart = !hasResult && !isStarted(storedReply());
    // While a result is shown, the cards must stay, because the opened hand is still drawn from
    // them.
    if (canStart) cards_ = "";
    if (isStarted(storedReply())) dealCards();
    showScoreTables();
    showOwnedCounts(*this, "Panel_tokens", "Panel_count", {Grow::Monkey_Ling});
    showHands();
    setShown("Panel_start", canStart);
    if (canStart) showStartPanel();
    // dealCards() leaves the cards empty if the number of beaten sailors isn't 3 to 5. Then there
    // is no hand to choose.
    setShown("selectWord", isStarted(storedReply()) && !cards_.empty());
    setShown("Panel_result", hasResult);
    if (hasResult) showResult();
  }

  void showScoreTables() {
    fillPanel(
        "Panel_sailors", "Panel_sailor", storedReply()["fightSeaSailorBaseScoreInfo"],
        [](Row row, const Value& sailorScore) {
          const int64_t sailorType = sailorScore["sailorType"].toInt();
          row.setPicture("Image_fish", sailorPicture(sailorType));
          row.setText("Text_name", sailor(sailorType).name);
          row.setText("score", sailorScore["baseScore"]);
        },
        0);
    fillPanel(
        "Panel_multiples", "Panel_multiple", storedReply()["fightSeaMultipleInfo"],
        [](Row row, const Value& multiple) {
          row.setText("count", multiple["sameNum"].toText() + "张");
          row.setText("beiShu", "x" + multiple["multiple"].toText());
        },
        0);
  }

  // --- To start a game ---

  // Multiplies the price and the score.
  int64_t stake() const { return rememberedChoice().toInt(1); }

  // The price is for the chosen stake: a cost of 10 tokens becomes 30 at stake 3. If no cost is
  // listed for the game type, the result is empty, and callers must test for that before they use
  // it.
  Value priceOf(int gameType) const {
    for (const Value& cost : storedReply()["fightSeaCostInfo"])
      if (cost["fightSeaType"] == gameType)
        return priceIn(Grow::Monkey_Ling, cost["costNum"].toInt() * stake());
    return {};
  }

  static std::string stakeText(int64_t times) {
    return times == 1 ? "不翻倍" : "奖励x" + std::to_string(times) + "倍";
  }

  void showStartPanel() {
    constexpr size_t kMaxStakes = 4;
    const std::string name = data().csv.getItem(Grow::Monkey_Ling)["name"].toText("猴令");
    for (const auto& [gameType, label] : {std::pair{1, "Text_small"}, {2, "Text_big"}}) {
      const Value price = priceOf(gameType);
      const std::string cost = amountText(price[0]["value"].toInt(), kNoDecimalsAmountStyle);
      showPrice(*this, label, price ? "消耗" + cost + name : "", price);
    }
    fillPanel(
        "Panel_times", "Panel_beiShu", firstFew(storedReply()["selectMultipleTimes"], kMaxStakes),
        [this](Row row, const Value& offeredStake) {
          row.setText("Text_word", stakeText(offeredStake.toInt()));
          row.setChosen(offeredStake == stake());
          // The click comes after this row was filled, so the lambda keeps the number itself and
          // not the reference. refresh() is needed because both prices and the chosen row depend
          // on the stake.
          row.click(SoundCue::Open, [this, offeredStake = offeredStake.toInt()] {
            rememberedChoice() = offeredStake;
            refresh();
          });
        },
        8);
  }

  void startGame(int gameType) {
    const Value price = priceOf(gameType);
    if (!price) return newTip("没有获取到数据，请尝试重新打开界面！");
    trade({.request = "fish_monkey_fight_sea_start",
           .requestFields = {{"fightSeaType", gameType}, {"fightSeaResultMultipleTimes", stake()}},
           .price = price,
           .tooFewText = "猴令不足！",
           .getWonItems = [](const Value& reply) {
             // A list with one item, here not a price.
             return priceIn(Grow::Monkey_Ling,
                            tokensIn(reply["addGrowId"], reply["addGrowValue"], 0));
           }});
  }

  // --- The cards ---

  // Deals the cards. If the window was closed during a game, the player sees the same cards again.
  void dealCards() {
    const auto& savedCards = PlayerSettings::monkeySeaCards;
    const int64_t playerId = data().player.getPlayerId();
    const SeaGame game = seaGameOf(storedReply());
    cards_ = savedCards.get(playerId);
    // show() can run many times in one game, so cards that fit must be kept, or the player would
    // see new ones each time. With sailor 3 and number 4, they fit if both hands have exactly four
    // cards "3".
    if (cardsFitGame(game, cards_)) return;
    cards_ = dealHands(game);
    savedCards.set(playerId, cards_);
  }

  // Two cards of each hand are visible from the start, and all cards of the opened hand. Cards that
  // become visible are turned over.
  void showHands() {
    fillPanel(
        "Panel_hands", "Panel_hand", Value::list({0, 1}),
        [this](Row row, const Value& hand) { showHand(row, size_t(hand.toInt())); }, 10);
  }

  void showHand(const Row& row, size_t hand) {
    constexpr size_t kInitiallyVisibleCards = 2;
    // While the window is animating, the beaten cards aren't marked and the score is left out. A
    // later refresh adds them.
    const bool isOpened = result_["hand"] == hand,
               isResultShown = isOpened && !window().isAnimating();
    // dealHands() returns either nothing or two full hands, so the part for hand 1 exists whenever
    // `cards_` isn't empty.
    const std::string handCards =
        cards_.empty() ? "" : cards_.substr(hand * kCardsPerHand, kCardsPerHand);
    const size_t visibleCount = handCards.empty() ? 0
                                : isOpened        ? kCardsPerHand
                                                  : kInitiallyVisibleCards;
    // Stores the new count and gets the old one. When a hand is opened, the old count is 2, so the
    // cards from index 2 on are turned. A refresh without a change finds equal counts and turns
    // nothing. The minimum matters when the cards go away: the old count would be larger than the
    // now empty hand, and equalCountText() would count past its end.
    const size_t previousVisibleCount =
        std::min(std::exchange(visibleCardCounts_[hand], visibleCount), visibleCount);
    auto& equalCountLabel = row.part<Label>("zhangShuWord");
    const bool isOtherHand = !result_.isNull() && !isOpened;  // the other hand isn't used
    equalCountLabel.setText(isOtherHand ? "" : equalCountText(handCards, previousVisibleCount));
    // The values in this list are empty. They only set the number of places; the cards come from
    // `handCards` by index.
    row.fillPanel(
        "Panel_cards", "Panel_pai", Value(std::vector<Value>(kCardsPerHand)),
        [&](Row card, const Value&) {
          const size_t index = card.index;
          if (index >= visibleCount) return;
          const int64_t sailorType = handCards[index] - '0';
          card.setPicture("Image_fish", sailorPicture(sailorType));
          card.setText("Text_name", sailor(sailorType).name, 84);
          const bool isBeaten = isResultShown && sailorType == result_["sailor"];
          card.part("Image_bg").setGrey(isBeaten);
          card.setShown("Image_orn", isBeaten);
          // Newly visible cards are numbered from 0. If 2 cards were visible before, index 2 turns
          // at once and index 4 after 0.4 seconds. The callback runs when showHand() has already
          // returned, so it owns its text, and the label must still exist then.
          turnCard(card.part("Image_pai"),
                   index < previousVisibleCount ? -1 : int(index - previousVisibleCount),
                   [&equalCountLabel, text = equalCountText(handCards, index + 1)] {
                     equalCountLabel.setText(text);
                   });
        },
        8);
    // The cards are in the middle until there is a text next to them.
    row.part("Panel_cards")
        .setPositionX(handCards.empty() ? row.node.getContentSize().width / 2 : 262);
    row.setShown("But_go", isStarted(storedReply()) && !handCards.empty());
    row.click("But_go", SoundCue::Open, [this, hand] { openHand(hand); });
    row.setText("scoreBase", isResultShown ? scoreText() : "");
  }

  // A card with a negative `turnIndex` is visible already.
  static void turnCard(Node& back, int turnIndex, std::function<void()> onFaceShown) {
    // Only the back moves. It shrinks to a width of 0 and uncovers the face, which has its picture
    // already. `onFaceShown` comes last, so the number changes after the card can be seen.
    constexpr double kTurnSeconds = 0.2;
    if (turnIndex < 0) return back.setVisible(false);
    back.runAction(sequence(wait(kTurnSeconds * turnIndex), scaleTo(kTurnSeconds, 0, 1), hide(),
                            call(onFaceShown)));
  }

  // How many cards are equal, as "x3". If two cards are visible, it compares these. Later it counts
  // the beaten sailors.
  std::string equalCountText(const std::string& handCards, size_t visibleCount) const {
    // Take sailor 3 and a hand that starts with "22333". Two cards give "x2" for the pair of 2s.
    // From the third card on the 3s are counted instead: one of them clears the text, the fourth
    // card gives "x2" and the fifth "x3".
    if (visibleCount < 2) return "";
    const char sailorType =
        visibleCount == 2 ? handCards[0] : char('0' + result_["sailor"].toInt());
    const auto equalCount =
        std::count(handCards.begin(), handCards.begin() + long(visibleCount), sailorType);
    return equalCount < 2 ? "" : "x" + std::to_string(equalCount);
  }

  // The request doesn't say which hand was opened. Both hands are dealt with the same sailor and
  // number, so the choice affects only which cards are turned over, not the score.
  void openHand(size_t hand) {
    const SeaGame game = seaGameOf(storedReply());
    trade({.request = "fish_monkey_fight_sea_open", .scoreId = Grow::monkey_Integral},
          [this, hand, game](const Value& reply, const Done& done) {
            constexpr double kEffectDelay = 0.8;
            // This must be set before showHands(), which looks up the opened hand and the beaten
            // sailor in it.
            result_ = {{"hand", hand},
                       {"sailor", game.beatenSailorType},
                       {"beaten", game.beatenCount},
                       {"times", reply["fightSeaResultMultipleTimes"].toInt(1)},
                       {"score", reply["addGrowValue"][0].toInt()}};
            setShown("selectWord", false);
            showHands();
            performWithDelay([this, done] { showEffect("seaBeaten", part("Node_end"), {}, done); },
                             kEffectDelay);
          });
  }

  // --- The result ---

  int64_t resultStake() const { return std::max<int64_t>(result_["times"].toInt(), 1); }

  std::string scoreText() const {
    // The won score is taken to include the multiplier, so it is divided to show both: 60 at 3
    // times gives "20分 x3". resultStake() is at least 1, which rules out a division by zero.
    const std::string score = std::to_string(result_["score"].toInt() / resultStake()) + "分";
    return resultStake() == 1 ? score : score + " x" + std::to_string(resultStake());
  }

  void showResult() {
    constexpr float kFontSize = 22;
    const Sailor beatenSailor = sailor(result_["sailor"].toInt());
    // Red text needs an outline, because the window is red, too.
    constexpr Color kDarkOutline{4, 24, 44}, kPaleOutline{255, 246, 222};
    const RichText::Style plainStyle{{255, 255, 255}, kFontSize, kDarkOutline, 2},
        coloredStyle{beatenSailor.color, kFontSize, kPaleOutline, 2};
    auto& text = part<RichText>("Text_result");
    text.addInOneStep([&] {
      // The page can be refreshed while the result is open. Without this, each run would add the
      // sentence once more.
      text.clear();
      text.addText(result_["beaten"].toText() + "队" + beatenSailor.name, coloredStyle);
      text.addText("成为手下败将，", plainStyle);
      if (resultStake() != 1)
        text.addText("在" + std::to_string(resultStake()) + "倍加成下", plainStyle);
      text.addText("获得", plainStyle);
      text.addText(result_["score"].toText(), coloredStyle);
      text.addText("大圣积分", plainStyle);
    });
  }

  std::string cards_;                 // the cards of both hands
  // Kept between refreshes, so that showHand() can tell new cards from those already turned.
  size_t visibleCardCounts_[2] = {};  // how many cards of each hand are visible
  Value result_;                      // the game that was just won, until the player has seen it
};
const bool isPageAdded =
    addZonePage<FightSea>("popupDragonPalace", {1, "猴王闹海", canPlaySeaCards});

}  // namespace

bool canPlaySeaCards() {
  // Compares the tokens with the prices at stake 1, whatever stake is remembered. With costs of 5
  // and 20, 8 tokens are enough for true. An empty list gives false.
  const Value& costs = data().zoneRecords.get(kGameRequest)["fightSeaCostInfo"];
  return std::ranges::any_of(costs, [](const Value& cost) {
    return cost.has("fightSeaType") && cost.has("costNum") &&
           data().player.count(Grow::Monkey_Ling) >= cost["costNum"].toInt();
  });
}
