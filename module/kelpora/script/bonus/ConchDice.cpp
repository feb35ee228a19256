// The bonus game of the dragon's daughter. The player bets the conches of the catch on the sum of
// two dice. The server rolls them, and a second window shows the result.
#include "engine/core/Text.h"
#include "engine/layout/Skeleton.h"
#include "module/kelpora/script/bonus/BonusGame.h"
#include "module/kelpora/script/bonus/Conches.h"
#include "module/public/script/component/Motions.h"
#include "module/public/script/utils/Amounts.h"
#include "module/sdk/pb/Cmd.h"

namespace {

constexpr const char* kResultPopup = "popupdiceresult";

enum Bet { None, Small, Big, Seven };
struct BetArea {
  Bet bet;
  const char* panelName;
};
constexpr BetArea kBetAreas[] = {
    {Small, "Panel_small"}, {Seven, "Panel_seven"}, {Big, "Panel_big"}};

Bet outcomeOf(const Value& roll) {
  const int64_t sum = roll["diceOne"].toInt() + roll["diceTwo"].toInt();
  return sum == 7 ? Seven : sum < 7 ? Small : Big;
}

void showDice(const Parts& view, const Value& roll) {
  for (const auto& [dieName, field] : {std::pair{"dice_1", "diceOne"}, {"dice_2", "diceTwo"}}) {
    view.setPicture(dieName, "kelpora/res/img/kelpora/diceui/" + roll[field].toText() + "d.png");
    view.setShown(dieName, true);
  }
}

class ConchDice : public BonusGame {
 public:
  ConchDice() : BonusGame("kelpora/res/plays/ConchDice.csb") {}

  // If the player closes the window without choosing, the server gets the bet 0 (None).
  void removeSelf() override {
    sendBet(None);
    BonusGame::removeSelf();
  }

  bool awaitsRoll() const { return isBetSent_ && !isRolling_; }
  void animateRoll(const Value& roll, std::shared_ptr<BonusPrize> prize) {
    setPrize(std::move(prize));
    isRolling_ = true;
    part<Skeleton>("Panel_cup").play("shake", Skeleton::Play::Loop);
    after(1.6, [this, roll] { revealOutcome(roll); });
    after(4.1, [this, roll] {
      Value result = roll;
      result.set("stake", conchesWonIn(arguments()));
      startBonusGame(kResultPopup, "", result, handOverPrize());
      removeSelf();
    });
  }

 protected:
  bool setUp() override {
    setText("Text_stake", "押注海螺：" + amountText(conchesWonIn(arguments())));
    for (const BetArea& area : kBetAreas)
      click(area.panelName, SoundCue::Open, [this, area] {
        if (isBetSent_) return;
        Row(part(area.panelName)).setChosen(true);
        sendBet(area.bet);
        endWait();
        for (const char* name : {"Text_time", "Button_close"}) setShown(name, false);
        after(10, [this] {
          if (!isRolling_) removeSelf();  // the server hasn't replied
        });
      });
    after(0.5, [this] {
      const auto closeWithoutBet = [this] {
        if (!isBetSent_) removeSelf();
      };
      if (!isBetSent_) waitForPlayer(9, "Text_time", "{}s", closeWithoutBet, Clock::Local);
    });
    return true;
  }

 private:
  void sendBet(Bet bet) {
    if (std::exchange(isBetSent_, true) || !arguments().has("fishId")) return;
    cmd("fish_conch_dice", {{"fishId", arguments()["fishId"]}, {"dice", int(bet)}});
  }

  void revealOutcome(const Value& roll) {
    setShown("Panel_cup", false);
    showDice(*this, roll);
    for (const BetArea& area : kBetAreas)
      if (area.bet == outcomeOf(roll)) {
        setShown(std::string(area.panelName) + "/Image_won", true);
        popIn(part(area.panelName));
      }
  }

  bool isBetSent_ = false, isRolling_ = false;
};

REGISTER_POPUP(kDicePopup, ConchDice, PopupKind::NoBackKey);

class DiceResult : public BonusGame {
 public:
  DiceResult() : BonusGame("kelpora/res/plays/DiceResult.csb") {}

 protected:
  bool setUp() override {
    static constexpr const char* kOutcomeNames[] = {"", "小", "大", "七点"};
    const Value& roll = arguments();
    const bool isPair = roll["diceOne"] == roll["diceTwo"];
    const int64_t wonConches = roll["addConch"].toInt(), stake = roll["stake"].toInt();
    showDice(*this, roll);
    setText("Text_outcome", kOutcomeNames[outcomeOf(roll)] + std::string(isPair ? "·豹子" : ""));
    setText("Text_times",
            wonConches && stake ? textf("%g倍", double(wonConches) / double(stake)) : "");
    setText("Text_won", "+" + std::to_string(wonConches));
    setText("Text_title", roll["win"].toBool() ? "恭喜获胜" : "再接再厉");
    closeBy("Button_ok");
    after(0.5, [this] {
      waitForPlayer(4, "Text_time", "确定（{}s）", [this] { removeSelf(); }, Clock::Local);
    });
    return true;
  }
};

REGISTER_POPUP(kResultPopup, DiceResult, PopupKind::NoBackKey);

// The reply to the bet. "draw" is false if there was no bet and so no roll. If the window doesn't
// wait for a roll, the win is paid immediately. A list then shows the win of a roll that the player
// didn't see.
const bool areHandlersAdded = Room::addHandlers(
    {{"fish_conch_dice", [](Room& room, SeatRecord& seat, const Value& roll) {
        const auto prize = makeConchPrize(room, seat, roll["addConch"].toInt(), roll);
        auto* diceGame = getPopup<ConchDice>(kDicePopup);
        const bool isRollAwaited = prize->isOwn && diceGame && diceGame->awaitsRoll();
        if (isRollAwaited && roll["draw"].toBool()) return diceGame->animateRoll(roll, prize);
        if (!roll["draw"].toBool()) prize->listedItems = Value::list();
        prize->pay();
        if (isRollAwaited) diceGame->removeSelf();  // the bet arrived too late
      }}});

}  // namespace
