// The game of the fire god: three hands of cards. Whichever hand the player chooses, it turns out
// to be the one that the server has given him. The other two burn.
#include "module/kelpora/script/bonus/gods/GodPopup.h"
#include "module/kelpora/script/effects/Effects.h"

namespace {

constexpr size_t kHandCount = 3;

struct HandType {
  const char* name;
  int multiplier;
};
constexpr HandType kHandTypes[] = {{"豹子", 700}, {"同花顺", 600}, {"同花", 550},
                                   {"顺子", 500}, {"对子", 450},   {"散牌", 400}};

class FireGod : public GodGame {
 public:
  using GodGame::GodGame;

  bool begin() override {
    const Value& hands = god.gameResult()["pokerInfo"];
    for (size_t i = 0; i < hands.size(); ++i) {
      if (hands[i]["takeOut"].toBool())
        otherHands_.push(hands[i]["pokers"]);
      else if (ownHand_.isNull()) {
        ownHand_ = hands[i]["pokers"];
        handType_ = god.gameResult()["showId"][i].toInt();
      }
    }
    if (ownHand_.isNull() || god.gameResult()["showId"].empty()) return false;
    fillPanel(
        "Panel_hands", "Panel_array", std::vector<Value>(kHandCount),
        [this](Row hand, const Value&) {
          hands_.push_back(hand);
          showCards(hand, std::vector<Value>(3));
          hand.click("But_fanPai", SoundCue::Open, [this, index = hand.index] {
            pickedHand_ = index;
            god.endWait();
          });
        },
        10);
    god.offer("", "{}秒后自动翻牌", [this] { reveal(); });
    return true;
  }

 private:
  // Shows cards, which are numbers from 0 to 51: four suits, each from ace to king. Null or a
  // negative number is a card that is face down.
  static void showCards(const Row& hand, const Value& cards) {
    hand.fillPanel(
        "Panel_cards", "Panel_pai", cards,
        [](Row card, const Value& code) {
          static constexpr const char* kRanks[] = {"A", "2", "3",  "4", "5", "6", "7",
                                                   "8", "9", "10", "J", "Q", "K"};
          if (code.isNull() || code.toInt() < 0) return;
          const int64_t suit = code.toInt() / 13 % 4;
          card.setShown("Image_base", false);
          card.setPicture("Image_huaSe", "yaoChiShenDi/picV460_yaoChiShenDiPlay_huaSe" +
                                             std::to_string(suit + 1) + "_1.png");
          card.setText("Text_shuZi", kRanks[code.toInt() % 13]);
          card.part("Text_shuZi").setColor(suit % 2 ? Color{28, 28, 40} : Color{206, 24, 36});
        },
        6);
  }

  void reveal() {
    size_t nextHand = 0;
    for (const Row& hand : hands_) {
      hand.setShown("But_fanPai", false);
      if (hand.index == pickedHand_) {
        showCards(hand, ownHand_);
        continue;
      }
      if (const Value cards = otherHands_[nextHand++]; cards.size())
        god.after(0.5, [hand, cards] { showCards(hand, cards); });
      god.after(1, [hand] {
        showEffect("handBurns", hand.node, {hand.node.getContentSize().width / 2, 150},
                   [hand] { hand.setShown("Image_zheZhao", true); });
      });
    }
    god.after(2, [this] { showResult(); });
  }

  void showResult() {
    if (handType_ >= 1 && handType_ <= std::ssize(kHandTypes)) {
      const auto& [name, multiplier] = kHandTypes[handType_ - 1];
      const Row& hand = hands_[pickedHand_];
      hand.setText("Text_word1", name);
      hand.setText("Text_word2", std::to_string(multiplier) + "倍金币");
      hand.setText("Text_word3", "0.05倍积分");
      setText("Text_hand", name);
    }
    god.collect();
  }

  Value ownHand_, otherHands_ = Value::list();
  int64_t handType_ = 0;
  std::vector<Row> hands_;
  size_t pickedHand_ = 0;
};

const bool plays = addGodGame<FireGod>(6, "kelpora/res/plays/gods/Fire.csb");

}  // namespace
