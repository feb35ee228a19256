// The monkey king's fight against the sea, a card game. The player pays tokens to start it and
// opens one of two hands of cards. Each beaten sailor increases the great sage's score.
#include "module/game/def/Grow.h"
#include "module/game/settings/PlayerSettings.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/kelpora/script/effects/Effects.h"
#include "module/kelpora/script/zones/ZoneWindow.h"
#include "module/kelpora/script/zones/monkey/Palace.h"
#include "module/kelpora/script/zones/monkey/SeaCards.h"

namespace {

constexpr const char* kGameRequest = "fish_monkey_fight_sea_info";

struct Sailor {
  const char* name;
  Color color;
};
Sailor sailor(int64_t type) {
  static constexpr Sailor kSailors[] = {{"虾兵", {0xFF, 0x90, 0x00}},
                                        {"蟹将", {0xFF, 0x51, 0x0C}},
                                        {"海龟法师", {0xFF, 0x1C, 0x1C}},
                                        {"鲨鱼炮手", {0xFF, 0x00, 0x5A}},
                                        {"章鱼统帅", {0xFF, 0x00, 0x9C}}};
  return type >= 1 && type <= int64_t(std::size(kSailors)) ? kSailors[type - 1] : Sailor{"", {}};
}
std::string pictureOf(int64_t type) {
  return "kelpora/res/zones/monkey/sailor" + std::to_string(type) + ".png";
}

// --- Server messages ---

bool isStarted(const Value& game) { return game["fightSeaResultState"].toInt() != 0; }
SeaGame seaGameOf(const Value& game) {
  constexpr int kBigGame = 2;
  return {int(game["fightSeaResultSailorType"].toInt()), int(game["fightSeaResultSameNum"].toInt()),
          game["fightSeaResultState"] == kBigGame};
}

// Stores the game. If it is over, the saved cards are deleted.
void storeGame(const Value& game) {
  if (!isStarted(game)) PlayerSettings::monkeyKingSea.set(data().player.getPlayerId(), "");
  data().zones.set(kGameRequest, game);
}

// The number of tokens in a list of items. If they are listed more than once, the first entry is
// used.
int64_t tokensIn(const Value& ids, const Value& counts, int64_t fallback) {
  for (const Value& item : itemsOf(ids, counts))
    if (item["growId"] == Grow::Monkey_Ling) return item["value"].toInt();
  return fallback;
}

const bool handlers = Room::addHandlers({
    {kGameRequest,
     [](Room& room, const Value& reply) {
       if (SeatRecord* ownSeat = room.ownSeat()) {
         const int64_t previous = ownSeat->item(Grow::Monkey_Ling);
         ownSeat->setItem(Grow::Monkey_Ling,
                          tokensIn(reply["growId"], reply["growValue"], previous));
       }
       storeGame(reply);
     }},
    {"fish_monkey_fight_sea_start",
     [](Room&, const Value& reply) {
       if (resultCode(reply) != 0) return;
       Value game = data().zones.get(kGameRequest);
       game.set("fightSeaResultState", reply["fightSeaType"]);
       for (const char* field : {"fightSeaResultSailorType", "fightSeaResultSameNum"})
         game.set(field, reply[field]);
       storeGame(game);
     }},
    {"fish_monkey_fight_sea_open",
     [](Room&, const Value& reply) {
       if (resultCode(reply) != 0) return;
       Value game = data().zones.get(kGameRequest);
       game.set("fightSeaResultState", 0);
       storeGame(game);
     }},
});

// --- The page ---

class FightSea : public ZonePage {
 public:
  FightSea() : ZonePage("kelpora/res/zones/monkey/FightSea.csb", kGameRequest) {}

 private:
  void build() override {
    click("But_small", SoundCue::Open, [this] { start(1); });
    click("But_big", SoundCue::Open, [this] { start(2); });
    click("But_ok", SoundCue::Open, [this] {
      result_ = {};
      refresh();
    });
  }

  void show() override {
    if (isStarted(info())) result_ = {};
    const bool isOver = !result_.isNull(), canStart = !isOver && !isStarted(info());
    if (canStart) cards_ = "";
    if (isStarted(info())) dealCards();
    showRules();
    showCounts(*this, "Panel_tokens", "Panel_count", {Grow::Monkey_Ling});
    showHands();
    setShown("Panel_start", canStart);
    if (canStart) showStart();
    setShown("selectWord", isStarted(info()) && !cards_.empty());
    setShown("Panel_result", isOver);
    if (isOver) showResult();
  }

  void showRules() {
    fillPanel(
        "Panel_sailors", "Panel_sailor", info()["fightSeaSailorBaseScoreInfo"],
        [](Row row, const Value& score) {
          const int64_t type = score["sailorType"].toInt();
          row.setPicture("Image_fish", pictureOf(type));
          row.setText("Text_name", sailor(type).name);
          row.setText("score", score["baseScore"]);
        },
        0);
    fillPanel(
        "Panel_multiples", "Panel_multiple", info()["fightSeaMultipleInfo"],
        [](Row row, const Value& multiple) {
          row.setText("count", multiple["sameNum"].toText() + "张");
          row.setText("beiShu", "x" + multiple["multiple"].toText());
        },
        0);
  }

  // --- To start a game ---

  int64_t stake() const { return choice().toInt(1); }  // multiplies the price and the score

  Value priceOf(int type) const {
    for (const Value& cost : info()["fightSeaCostInfo"])
      if (cost["fightSeaType"] == type)
        return priceIn(Grow::Monkey_Ling, cost["costNum"].toInt() * stake());
    return {};
  }

  static std::string timesText(int64_t times) {
    return times == 1 ? "不翻倍" : "奖励x" + std::to_string(times) + "倍";
  }

  void showStart() {
    constexpr size_t kMaxStakes = 4;
    const std::string name = data().csv.getItem(Grow::Monkey_Ling)["name"].toText("猴令");
    for (const auto& [type, label] : {std::pair{1, "Text_small"}, {2, "Text_big"}}) {
      const Value price = priceOf(type);
      const std::string cost = amountText(price[0]["value"].toInt(), kNoDecimalsStyle);
      showPrice(*this, label, price ? "消耗" + cost + name : "", price);
    }
    fillPanel(
        "Panel_times", "Panel_beiShu", firstFew(info()["selectMultipleTimes"], kMaxStakes),
        [this](Row row, const Value& newStake) {
          row.setText("Text_word", timesText(newStake.toInt()));
          row.setChosen(newStake == stake());
          row.click(SoundCue::Open, [this, newStake = newStake.toInt()] {
            choice() = newStake;
            refresh();
          });
        },
        8);
  }

  void start(int type) {
    const Value price = priceOf(type);
    if (!price) return newTip("没有获取到数据，请尝试重新打开界面！");
    trade({.request = "fish_monkey_fight_sea_start",
           .record = {{"fightSeaType", type}, {"fightSeaResultMultipleTimes", stake()}},
           .price = price,
           .tooFew = "猴令不足！",
           .won = [](const Value& reply) {
             return priceIn(Grow::Monkey_Ling,
                            tokensIn(reply["addGrowId"], reply["addGrowValue"], 0));
           }});
  }

  // --- The cards ---

  // Deals the cards. If the window was closed during a game, the player sees the same cards again.
  void dealCards() {
    const auto& savedCards = PlayerSettings::monkeyKingSea;
    const int64_t playerId = data().player.getPlayerId();
    const SeaGame game = seaGameOf(info());
    cards_ = savedCards.get(playerId);
    if (fitsSea(game, cards_)) return;
    cards_ = dealSea(game);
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
    constexpr size_t kFirstVisibleCards = 2;
    const bool isOpened = result_["hand"] == hand, isOver = isOpened && !window().isAnimating();
    const std::string cards =
        cards_.empty() ? "" : cards_.substr(hand * kCardsPerHand, kCardsPerHand);
    const size_t visible = cards.empty() ? 0 : isOpened ? kCardsPerHand : kFirstVisibleCards;
    const size_t previous = std::min(std::exchange(visibleCards_[hand], visible), visible);
    auto& sameLabel = row.part<Label>("zhangShuWord");
    const bool isUnused = !result_.isNull() && !isOpened;  // the other hand isn't used
    sameLabel.setText(isUnused ? "" : sameText(cards, previous));
    row.fillPanel(
        "Panel_cards", "Panel_pai", Value(std::vector<Value>(kCardsPerHand)),
        [&](Row card, const Value&) {
          const size_t index = card.index;
          if (index >= visible) return;
          const int64_t type = cards[index] - '0';
          card.setPicture("Image_fish", pictureOf(type));
          card.setText("Text_name", sailor(type).name, 84);
          const bool isBeaten = isOver && type == result_["sailor"];
          card.part("Image_bg").setGrey(isBeaten);
          card.setShown("Image_orn", isBeaten);
          turnCard(card.part("Image_pai"), index < previous ? -1 : int(index - previous),
                   [&sameLabel, text = sameText(cards, index + 1)] { sameLabel.setText(text); });
        },
        8);
    // The cards are in the middle until there is a text next to them.
    row.part("Panel_cards").setPositionX(cards.empty() ? row.node.getContentSize().width / 2 : 262);
    row.setShown("But_go", isStarted(info()) && !cards.empty());
    row.click("But_go", SoundCue::Open, [this, hand] { openHand(hand); });
    row.setText("scoreBase", isOver ? scoreText() : "");
  }

  static void turnCard(Node& back, int order, std::function<void()> faceShown) {
    constexpr double kTurnSeconds = 0.2;
    if (order < 0) return back.setVisible(false);
    back.runAction(
        sequence(wait(kTurnSeconds * order), scaleTo(kTurnSeconds, 0, 1), hide(), call(faceShown)));
  }

  // How many cards are equal, as "x3". If two cards are visible, it compares these. Later it counts
  // the beaten sailors.
  std::string sameText(const std::string& cards, size_t visible) const {
    if (visible < 2) return "";
    const char type = visible == 2 ? cards[0] : char('0' + result_["sailor"].toInt());
    const auto equalCards = std::count(cards.begin(), cards.begin() + long(visible), type);
    return equalCards < 2 ? "" : "x" + std::to_string(equalCards);
  }

  void openHand(size_t hand) {
    const SeaGame game = seaGameOf(info());
    trade({.request = "fish_monkey_fight_sea_open", .score = Grow::monkey_Integral},
          [this, hand, game](const Value& reply, const Done& done) {
            constexpr double kEffectDelay = 0.8;
            result_ = {{"hand", hand},
                       {"sailor", game.sailor},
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

  int64_t multiplier() const { return std::max<int64_t>(result_["times"].toInt(), 1); }

  std::string scoreText() const {
    const std::string score = std::to_string(result_["score"].toInt() / multiplier()) + "分";
    return multiplier() == 1 ? score : score + " x" + std::to_string(multiplier());
  }

  void showResult() {
    constexpr float kFontSize = 22;
    const Sailor beatenSailor = sailor(result_["sailor"].toInt());
    // Red text needs an outline, because the window is red, too.
    constexpr Color kDarkOutline{4, 24, 44}, kPaleOutline{255, 246, 222};
    const RichText::Style plainStyle{{255, 255, 255}, kFontSize, kDarkOutline, 2},
        coloredStyle{beatenSailor.color, kFontSize, kPaleOutline, 2};
    auto& text = part<RichText>("Text_result");
    text.fill([&] {
      text.clear();
      text.addText(result_["beaten"].toText() + "队" + beatenSailor.name, coloredStyle);
      text.addText("成为手下败将，", plainStyle);
      if (multiplier() != 1)
        text.addText("在" + std::to_string(multiplier()) + "倍加成下", plainStyle);
      text.addText("获得", plainStyle);
      text.addText(result_["score"].toText(), coloredStyle);
      text.addText("大圣积分", plainStyle);
    });
  }

  std::string cards_;            // the cards of both hands
  size_t visibleCards_[2] = {};  // how many cards of each hand are visible
  Value result_;                 // the game that was just won, until the player has seen it
};
const bool fightSea = addZonePage<FightSea>("popupDragonPalace", {1, "猴王闹海", canFightSea});

}  // namespace

bool canFightSea() {
  const Value& costs = data().zones.get(kGameRequest)["fightSeaCostInfo"];
  return std::ranges::any_of(costs, [](const Value& cost) {
    return cost.has("fightSeaType") && cost.has("costNum") &&
           data().player.grow(Grow::Monkey_Ling) >= cost["costNum"].toInt();
  });
}
