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

constexpr const char* kGame = "fish_monkey_fight_sea_info";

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

bool isOn(const Value& game) { return game["fightSeaResultState"].toInt() != 0; }
SeaGame cardsOf(const Value& game) {
  constexpr int kBig = 2;
  return {int(game["fightSeaResultSailorType"].toInt()), int(game["fightSeaResultSameNum"].toInt()),
          game["fightSeaResultState"] == kBig};
}

// Stores the game. If it is over, the saved cards are deleted.
void keepGame(const Value& game) {
  if (!isOn(game)) PlayerSettings::monkeyKingSea.set(data().player.getPlayerId(), "");
  data().zones.set(kGame, game);
}

// The number of tokens in a list of items. If they are listed more than once, the first entry is
// used.
int64_t tokens(const Value& ids, const Value& counts, int64_t otherwise) {
  for (const Value& item : itemsOf(ids, counts))
    if (item["growId"] == Grow::Monkey_Ling) return item["value"].toInt();
  return otherwise;
}

const bool handlers = Room::addHandlers({
    {kGame,
     [](Room& room, const Value& reply) {
       if (SeatRecord* own = room.ownSeat()) {
         const int64_t known = own->item(Grow::Monkey_Ling);
         own->setItem(Grow::Monkey_Ling, tokens(reply["growId"], reply["growValue"], known));
       }
       keepGame(reply);
     }},
    {"fish_monkey_fight_sea_start",
     [](Room&, const Value& reply) {
       if (resultCode(reply) != 0) return;
       Value game = data().zones.get(kGame);
       game.set("fightSeaResultState", reply["fightSeaType"]);
       for (const char* field : {"fightSeaResultSailorType", "fightSeaResultSameNum"})
         game.set(field, reply[field]);
       keepGame(game);
     }},
    {"fish_monkey_fight_sea_open",
     [](Room&, const Value& reply) {
       if (resultCode(reply) != 0) return;
       Value game = data().zones.get(kGame);
       game.set("fightSeaResultState", 0);
       keepGame(game);
     }},
});

// --- The page ---

class FightSea : public ZonePage {
 public:
  FightSea() : ZonePage("kelpora/res/zones/monkey/FightSea.csb", kGame) {}

 private:
  void build() override {
    click("But_small", SoundCue::Open, [this] { start(1); });
    click("But_big", SoundCue::Open, [this] { start(2); });
    click("But_ok", SoundCue::Open, [this] {
      opened_ = {};
      refresh();
    });
  }

  void show() override {
    if (isOn(info())) opened_ = {};
    const bool isOver = !opened_.isNull(), canStart = !isOver && !isOn(info());
    if (canStart) cards_ = "";
    if (isOn(info())) dealCards();
    showRules();
    showCounts(*this, "Panel_tokens", "Panel_count", {Grow::Monkey_Ling});
    showHands();
    setShown("Panel_start", canStart);
    if (canStart) showStart();
    setShown("selectWord", isOn(info()) && !cards_.empty());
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
    constexpr size_t kMost = 4;
    const std::string name = data().csv.getItem(Grow::Monkey_Ling)["name"].toText("猴令");
    for (const auto& [type, label] : {std::pair{1, "Text_small"}, {2, "Text_big"}}) {
      const Value price = priceOf(type);
      const std::string cost = amountText(price[0]["value"].toInt(), kWholeAward);
      showPrice(*this, label, price ? "消耗" + cost + name : "", price);
    }
    fillPanel(
        "Panel_times", "Panel_beiShu", firstFew(info()["selectMultipleTimes"], kMost),
        [this](Row row, const Value& times) {
          row.setText("Text_word", timesText(times.toInt()));
          row.setChosen(times == stake());
          row.click(SoundCue::Open, [this, times = times.toInt()] {
            choice() = times;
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
                            tokens(reply["addGrowId"], reply["addGrowValue"], 0));
           }});
  }

  // --- The cards ---

  // Deals the cards. If the window was closed during a game, the player sees the same cards again.
  void dealCards() {
    const auto& saved = PlayerSettings::monkeyKingSea;
    const int64_t player = data().player.getPlayerId();
    const SeaGame game = cardsOf(info());
    cards_ = saved.get(player);
    if (fitsSea(game, cards_)) return;
    cards_ = dealSea(game);
    saved.set(player, cards_);
  }

  // Two cards of each hand are visible from the start, and all cards of the opened hand. Cards that
  // become visible are turned over.
  void showHands() {
    fillPanel(
        "Panel_hands", "Panel_hand", Value::list({0, 1}),
        [this](Row row, const Value& hand) { showHand(row, size_t(hand.toInt())); }, 10);
  }

  void showHand(const Row& row, size_t hand) {
    constexpr size_t kAtFirst = 2;
    const bool isOpened = opened_["hand"] == hand, isOver = isOpened && !window().isShowing();
    const std::string cards = cards_.empty() ? "" : cards_.substr(hand * kSeaHand, kSeaHand);
    const size_t known = cards.empty() ? 0 : isOpened ? kSeaHand : kAtFirst;
    const size_t before = std::min(std::exchange(known_[hand], known), known);
    auto& same = row.part<Label>("zhangShuWord");
    const bool isLeft = !opened_.isNull() && !isOpened;  // the other hand isn't used
    same.setText(isLeft ? "" : sameText(cards, before));
    row.fillPanel(
        "Panel_cards", "Panel_pai", Value(std::vector<Value>(kSeaHand)),
        [&](Row card, const Value&) {
          const size_t nth = card.index;
          if (nth >= known) return;
          const int64_t type = cards[nth] - '0';
          card.setPicture("Image_fish", pictureOf(type));
          card.setText("Text_name", sailor(type).name, 84);
          const bool isBeaten = isOver && type == opened_["sailor"];
          card.part("Image_bg").setGrey(isBeaten);
          card.setShown("Image_orn", isBeaten);
          turn(card.part("Image_pai"), nth < before ? -1 : int(nth - before),
               [&same, text = sameText(cards, nth + 1)] { same.setText(text); });
        },
        8);
    // The cards are in the middle until there is a text next to them.
    row.part("Panel_cards").setPositionX(cards.empty() ? row.node.getContentSize().width / 2 : 262);
    row.setShown("But_go", isOn(info()) && !cards.empty());
    row.click("But_go", SoundCue::Open, [this, hand] { open(hand); });
    row.setText("scoreBase", isOver ? scoreText() : "");
  }

  static void turn(Node& back, int turn, std::function<void()> turned) {
    constexpr double kTurn = 0.2;
    if (turn < 0) return back.setVisible(false);
    back.runAction(sequence(wait(kTurn * turn), scaleTo(kTurn, 0, 1), hide(), call(turned)));
  }

  // How many cards are equal, as "x3". If two cards are visible, it compares these. Later it counts
  // the beaten sailors.
  std::string sameText(const std::string& cards, size_t known) const {
    if (known < 2) return "";
    const char type = known == 2 ? cards[0] : char('0' + opened_["sailor"].toInt());
    const auto alike = std::count(cards.begin(), cards.begin() + long(known), type);
    return alike < 2 ? "" : "x" + std::to_string(alike);
  }

  void open(size_t hand) {
    const SeaGame game = cardsOf(info());
    trade({.request = "fish_monkey_fight_sea_open", .score = Grow::monkey_Integral},
          [this, hand, game](const Value& reply, const Over& over) {
            constexpr double kTurned = 0.8;
            opened_ = {{"hand", hand},
                       {"sailor", game.sailor},
                       {"beaten", game.beaten},
                       {"times", reply["fightSeaResultMultipleTimes"].toInt(1)},
                       {"score", reply["addGrowValue"][0].toInt()}};
            setShown("selectWord", false);
            showHands();
            performWithDelay([this, over] { showEffect("seaBeaten", part("Node_end"), {}, over); },
                             kTurned);
          });
  }

  // --- The result ---

  int64_t times() const { return std::max<int64_t>(opened_["times"].toInt(), 1); }

  std::string scoreText() const {
    const std::string score = std::to_string(opened_["score"].toInt() / times()) + "分";
    return times() == 1 ? score : score + " x" + std::to_string(times());
  }

  void showResult() {
    constexpr float kSize = 22;
    const Sailor beaten = sailor(opened_["sailor"].toInt());
    constexpr Color kDark{4, 24, 44}, kPale{255, 246, 222};  // outlines: the window is red, too
    const RichText::Style plain{{255, 255, 255}, kSize, kDark, 2},
        colored{beaten.color, kSize, kPale, 2};
    auto& text = part<RichText>("Text_result");
    text.fill([&] {
      text.clear();
      text.addText(opened_["beaten"].toText() + "队" + beaten.name, colored);
      text.addText("成为手下败将，", plain);
      if (times() != 1) text.addText("在" + std::to_string(times()) + "倍加成下", plain);
      text.addText("获得", plain);
      text.addText(opened_["score"].toText(), colored);
      text.addText("大圣积分", plain);
    });
  }

  std::string cards_;     // the cards of both hands
  size_t known_[2] = {};  // how many cards of each hand are visible
  Value opened_;          // the game that was just won, until the player has seen it
};
const bool fightSea = addZonePage<FightSea>("popupDragonPalace", {1, "猴王闹海", canFightSea});

}  // namespace

bool canFightSea() {
  const Value& costs = data().zones.get(kGame)["fightSeaCostInfo"];
  return std::ranges::any_of(costs, [](const Value& cost) {
    return cost.has("fightSeaType") && cost.has("costNum") &&
           data().player.grow(Grow::Monkey_Ling) >= cost["costNum"].toInt();
  });
}
