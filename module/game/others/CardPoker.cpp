#include "module/game/others/CardPoker.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/ui/Control.h"

namespace {

std::string pictureOf(int id, bool faceUp) {
  constexpr int kRanks = 13;
  static const char* const kSuits[] = {"diamond", "club", "heart", "spade"};
  const int suit = id / kRanks, rank = id % kRanks + 1;
  if (!faceUp) return "lord_card_club_pb.png";
  if (suit == std::ssize(kSuits)) return textf("lord_card_joker_%d.png", rank);
  return textf("lord_card_%s_%d.png", kSuits[suit], rank);
}

}  // namespace

CardPoker::CardPoker(int id, bool faceUp) : Sprite(pictureOf(std::clamp(id, 0, 53), faceUp)) {}

void CardHand::setCards(const std::vector<int>& cards, bool faceUp,
                        std::function<void(int id)> tapped) {
  const float cardStep = faceUp ? 70 : 50;
  removeAllChildren();
  for (size_t i = 0; i < std::min(cards.size(), kMaxCards); ++i) {
    Node& card = addChild(make<CardPoker>(cards[i], faceUp));
    card.setPosition(float(i) * cardStep, 0);
    if (faceUp && tapped) onTap(card, [tapped, id = cards[i]] { tapped(id); });
  }
}
