// The game of the sea god: the player turns over three of six cards. The order of the prizes is
// fixed: the player only chooses where they appear.
#include <algorithm>

#include "engine/node/Actions.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/bonus/gods/GodPopup.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

constexpr size_t kCardCount = 6;
constexpr int64_t kMaxTurnedCards = 3;

class SeaGod : public GodGame {
 public:
  using GodGame::GodGame;

  bool setUp() override {
    if (popup.gameResult()["showId"].empty() || popup.gamePrizes().empty()) return false;
    fillPanel("Panel_cards", "Panel_pai", std::vector<Value>(kCardCount),
              [this](Row card, const Value&) {
                cards_.push_back(card);
                card.click("Button_back", SoundCue::None,
                           [this, index = card.index] { chooseCard(index); });
              });
    waitForCard();
    return true;
  }

 private:
  static bool isFaceDown(const Row& card) { return card.part("Button_back").isVisible(); }

  // If the player doesn't choose, the first card that is face down is turned over.
  void waitForCard() {
    // The search must find a card, because its result is used as an index. It does, since the game
    // ends at the third of six cards. With cards 0 and 1 turned, the default is 2.
    chosenCardIndex_ = size_t(std::ranges::find_if(cards_, isFaceDown) - cards_.begin());
    // The index is read when the wait ends, not when it begins, so chooseCard() can still replace
    // the default.
    popup.waitForTap("", "{}秒后自动翻牌", [this] { turnOver(cards_[chosenCardIndex_]); });
  }
  void chooseCard(size_t cardIndex) {
    // The next wait is already running while a card unfolds. Without this check a quick second tap
    // would end it at once.
    if (isCardTurning_) return newTip("请不要点击太频繁！");
    chosenCardIndex_ = cardIndex;
    popup.endWait();
  }

  void turnOver(const Row& card) {
    // The back must be hidden before waitForCard() or finishGame() runs, because isFaceDown() goes
    // by its visibility.
    card.setShown("Button_back", false);
    card.setShown("Panel_face", true);
    card.part("Panel_face").setScaleX(0);
    card.part("Panel_face").runAction(scaleTo(0.2, 1, 1));
    // The count is raised first, so the turns are numbered 1, 2 and 3.
    showPrize(card, prizeOf(++turnedCardCount_));
    if (turnedCardCount_ == kMaxTurnedCards) return finishGame();
    isCardTurning_ = true;
    popup.after(0.2, [this] { isCardTurning_ = false; });
    waitForCard();
  }
  // Entry i of showId holds the turn on which prize i appears. With {3, 1} the first turn shows
  // prizes[1], the second finds nothing and shows Text_none, and the third shows prizes[0].
  Value prizeOf(int64_t turnNumber) const {
    const Value prizes = popup.gamePrizes();
    for (size_t i = 0; i < prizes.size(); ++i)
      if (popup.gameResult()["showId"][i] == turnNumber) return prizes[i];
    return {};
  }
  static void showPrize(const Row& card, const Value& prize) {
    card.setShown("Panel_prize", !prize.isNull());
    card.setShown("Text_none", prize.isNull());
    if (!prize.isNull()) showItem(card, withUntappablePicture(prize));
  }

  void finishGame() {
    for (const Row& card : cards_) {
      if (!isFaceDown(card)) continue;
      // A tap on a remaining card would call endWait(), which would now end the wait for
      // collecting and close the window.
      card.part("Button_back").setTouchEnabled(false);
      card.setShown("Image_left", true);
    }
    popup.offerPrizes();
  }

  std::vector<Row> cards_;
  size_t chosenCardIndex_ = 0;
  int64_t turnedCardCount_ = 0;
  bool isCardTurning_ = false;
};

const bool isGameAdded = addGodGame<SeaGod>(3, "kelpora/res/plays/gods/Sea.csb");

}  // namespace
