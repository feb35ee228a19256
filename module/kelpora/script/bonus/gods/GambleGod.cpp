// The game of the gamble god: two dice.
#include "engine/node/Actions.h"
#include "module/kelpora/script/bonus/gods/GodPopup.h"

namespace {

class GambleGod : public GodGame {
 public:
  using GodGame::GodGame;

  bool setUp() override {
    const Value& dice = popup.gameResult()["showId"];
    // Both dice are read below, so a shorter list means there is no game to show.
    if (dice.size() < 2) return false;
    // The dice and their sum are filled in before the wait, so shakeCup() only has to move the
    // cup.
    setPicture("Image_touZi1", "diceui/" + dice[0].toText() + "d.png");
    setPicture("Image_touZi2", "diceui/" + dice[1].toText() + "d.png");
    setText("Text_touZiNum", "骰子点数：" + std::to_string(dice[0].toInt() + dice[1].toInt()));
    popup.waitForTap("掷骰子", "{}秒后自动掷出", [this] { shakeCup(); });
    return true;
  }

 private:
  void shakeCup() {
    const auto swing = [](float degrees) { return ease(Ease::SineInOut, rotateTo(0.1, degrees)); };
    // 8 repeats of two swings of 0.1 seconds take 1.6 seconds, the same as the delay below. Change
    // them together.
    part("Image_cup").runAction(repeat(sequence(swing(-25), swing(25)), 8));
    popup.after(1.6, [this] { popup.offerPrizes(); });
  }
};

const bool isGameAdded = addGodGame<GambleGod>(4, "kelpora/res/plays/gods/Gamble.csb");

}  // namespace
