// The game of the fire god: three hands of cards. Whichever hand the player chooses, it turns out
// to be the one that the server has given him. The other two burn.
#include "module/kelpora/script/bonus/gods/GodPopup.h"
#include "module/kelpora/script/utils/Effects.h"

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

  // Splits the hands by takeOut: those with it set go to otherHands_ in message order, and the
  // first one without it becomes ownHand_. Nothing is put on the screen until both the own hand
  // and showId are known to exist.
  bool setUp() override {
    const Value& hands = popup.gameResult()["pokerInfo"];
    for (size_t i = 0; i < hands.size(); ++i) {
      if (hands[i]["takeOut"].toBool())  // one of the hands that burn
        otherHands_.push(hands[i]["pokers"]);
      else if (ownHand_.isNull()) {
        ownHand_ = hands[i]["pokers"];
        // showId runs parallel to pokerInfo, so the type must be read at the same index as the
        // hand.
        handTypeNumber_ = popup.gameResult()["showId"][i].toInt();
      }
    }
    if (ownHand_.isNull() || popup.gameResult()["showId"].empty()) return false;
    fillPanel(
        "Panel_hands", "Panel_array", std::vector<Value>(kHandCount),
        [this](Row hand, const Value&) {
          handRows_.push_back(hand);
          // Three null values give three cards that stay face down, because showCards() leaves
          // such a card as the layout has it.
          showCards(hand, std::vector<Value>(3));
          // The tap only stores the choice and ends the wait. reveal() then runs from the callback
          // of waitForTap(), so a tap and the end of the countdown take the same path.
          hand.click("But_fanPai", SoundCue::Open, [this, index = hand.index] {
            pickedHandIndex_ = index;
            popup.endWait();
          });
        },
        10);
    popup.waitForTap("", "{}秒后自动翻牌", [this] { reveal(); });
    return true;
  }

 private:
  // Shows cards, which are numbers from 0 to 51: four suits, each from ace to king. Null or a
  // negative number is a card that is face down.
  static void showCards(const Row& hand, const Value& cards) {
    hand.fillPanel(
        "Panel_cards", "Panel_pai", cards,
        [](Row card, const Value& cardNumber) {
          static constexpr const char* kRanks[] = {"A", "2", "3",  "4", "5", "6", "7",
                                                   "8", "9", "10", "J", "Q", "K"};
          if (cardNumber.isNull() || cardNumber.toInt() < 0) return;
          // For example, 27 gives suit 27 / 13 % 4 = 2, so picture 3 and the red colour, and rank
          // 27 % 13 = 1, which is "2".
          const int64_t suit = cardNumber.toInt() / 13 % 4;
          card.setShown("Image_base", false);
          card.setPicture("Image_huaSe", "yaoChiShenDi/picV460_yaoChiShenDiPlay_huaSe" +
                                             std::to_string(suit + 1) + "_1.png");
          card.setText("Text_shuZi", kRanks[cardNumber.toInt() % 13]);
          card.part("Text_shuZi").setColor(suit % 2 ? Color{28, 28, 40} : Color{206, 24, 36});
        },
        6);
  }

  // Gives ownHand_ to the picked row and deals otherHands_ to the remaining rows in order. If row
  // 1 is picked, row 0 gets otherHands_[0] and row 2 gets otherHands_[1]. The other cards turn
  // after 0.5 seconds, burn after 1, and the result follows after 2.
  void reveal() {
    size_t nextOtherHandIndex = 0;
    for (const Row& hand : handRows_) {
      hand.setShown("But_fanPai", false);
      if (hand.index == pickedHandIndex_) {
        showCards(hand, ownHand_);
        continue;
      }
      if (const Value cards = otherHands_[nextOtherHandIndex++]; cards.size())
        popup.after(0.5, [hand, cards] { showCards(hand, cards); });
      popup.after(1, [hand] {
        showEffect("handBurns", hand.node, {hand.node.getContentSize().width / 2, 150},
                   [hand] { hand.setShown("Image_zheZhao", true); });
      });
    }
    popup.after(2, [this] { showResult(); });
  }

  void showResult() {
    // The type number counts from 1: 1 is the first entry with 700, 6 the last with 400. With a
    // number outside the table the texts are left alone, but the prizes are still offered.
    if (handTypeNumber_ >= 1 && handTypeNumber_ <= std::ssize(kHandTypes)) {
      const auto& [name, multiplier] = kHandTypes[handTypeNumber_ - 1];
      const Row& hand = handRows_[pickedHandIndex_];
      hand.setText("Text_word1", name);
      hand.setText("Text_word2", std::to_string(multiplier) + "倍金币");
      hand.setText("Text_word3", "0.05倍积分");
      setText("Text_hand", name);
    }
    popup.offerPrizes();
  }

  Value ownHand_, otherHands_ = Value::list();
  // 0 is outside the range that showResult() accepts.
  int64_t handTypeNumber_ = 0;
  std::vector<Row> handRows_;
  // Stays 0 if the countdown ends without a choice, so the first row then gets the player's own
  // hand.
  size_t pickedHandIndex_ = 0;
};

// The initialiser registers the game under god number 6, the key by which GodPopup finds it.
const bool isGameAdded = addGodGame<FireGod>(6, "kelpora/res/plays/gods/Fire.csb");

}  // namespace
