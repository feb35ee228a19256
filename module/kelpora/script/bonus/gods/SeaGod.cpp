// The game of the sea god: the player turns over three of six cards. The order of the prizes is
// fixed: the player only chooses where they appear.
#include <algorithm>

#include "engine/action/Actions.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/kelpora/script/bonus/gods/GodPopup.h"
#include "module/public/script/utils/MessageBox.h"

namespace {

constexpr size_t kCards = 6;
constexpr int64_t kTurns = 3;

class SeaGod : public GodGame {
 public:
  using GodGame::GodGame;

  bool begin() override {
    if (god.shown()["showId"].empty() || god.prizes().empty()) return false;
    fillPanel(
        "Panel_cards", "Panel_pai", std::vector<Value>(kCards), [this](Row card, const Value&) {
          cards_.push_back(card);
          card.click("Button_back", SoundCue::None, [this, number = card.index] { pick(number); });
        });
    wait();
    return true;
  }

 private:
  static bool isDown(const Row& card) { return card.part("Button_back").isVisible(); }

  // If the player doesn't choose, the first card that is face down is turned over.
  void wait() {
    next_ = size_t(std::ranges::find_if(cards_, isDown) - cards_.begin());
    god.offer("", "{}秒后自动翻牌", [this] { turn(cards_[next_]); });
  }
  void pick(size_t card) {
    if (isTurning_) return newTip("请不要点击太频繁！");
    next_ = card;
    god.endWait();
  }

  void turn(const Row& card) {
    card.setShown("Button_back", false);
    card.setShown("Panel_face", true);
    card.part("Panel_face").setScaleX(0);
    card.part("Panel_face").runAction(scaleTo(0.2, 1, 1));
    showPrize(card, prizeOf(++turned_));
    if (turned_ == kTurns) return end();
    isTurning_ = true;
    god.after(0.2, [this] { isTurning_ = false; });
    wait();
  }
  Value prizeOf(int64_t turn) const {
    const Value prizes = god.prizes();
    for (size_t i = 0; i < prizes.size(); ++i)
      if (god.shown()["showId"][i] == turn) return prizes[i];
    return {};
  }
  static void showPrize(const Row& card, const Value& prize) {
    card.setShown("Panel_prize", !prize.isNull());
    card.setShown("Text_none", prize.isNull());
    if (!prize.isNull()) showItem(card, withoutTap(prize));
  }

  void end() {
    for (const Row& card : cards_) {
      if (!isDown(card)) continue;
      card.part("Button_back").setTouchEnabled(false);
      card.setShown("Image_left", true);
    }
    god.collect();
  }

  std::vector<Row> cards_;
  size_t next_ = 0;
  int64_t turned_ = 0;
  bool isTurning_ = false;
};

const bool plays = addGodGame<SeaGod>(3, "kelpora/res/plays/gods/Sea.csb");

}  // namespace
