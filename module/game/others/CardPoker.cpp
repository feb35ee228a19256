/*
 * Picks the picture for a card number and lays out a hand as a row of such cards.
 */
#include "module/game/others/CardPoker.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/ui/Control.h"

namespace {

std::string pictureOf(int cardId, bool isFaceUp) {
  constexpr int kRankCount = 13;
  static const char* const kSuits[] = {"diamond", "club", "heart", "spade"};
  // Card 0 gives suit 0 and rank 1, the ace of diamonds; 51 gives suit 3 and rank 13, the king of
  // spades. 52 and 53 give suit 4, one past the list, with rank 1 or 2 for the joker.
  const int suit = cardId / kRankCount, rank = cardId % kRankCount + 1;
  if (!isFaceUp) return "lord_card_club_pb.png";
  if (suit == std::ssize(kSuits)) return textf("lord_card_joker_%d.png", rank);
  return textf("lord_card_%s_%d.png", kSuits[suit], rank);
}

}  // namespace

CardPoker::CardPoker(int cardId, bool isFaceUp)
    : Sprite(pictureOf(std::clamp(cardId, 0, 53), isFaceUp)) {}

void CardHand::setCards(const std::vector<int>& cardIds, bool isFaceUp,
                        std::function<void(int cardId)> onCardTapped) {
  const float cardStep = isFaceUp ? 70 : 50;
  removeAllChildren();
  for (size_t i = 0; i < std::min(cardIds.size(), kMaxCards); ++i) {
    Node& card = addChild(make<CardPoker>(cardIds[i], isFaceUp));
    card.setPosition(float(i) * cardStep, 0);
    // The number is copied, since the caller's list may be gone when the card is tapped.
    if (isFaceUp && onCardTapped)
      onTap(card, [onCardTapped, cardId = cardIds[i]] { onCardTapped(cardId); });
  }
}
