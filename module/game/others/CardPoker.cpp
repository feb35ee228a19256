#include "module/game/others/CardPoker.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/ui/Control.h"

namespace {

std::string pictureOf(int id, bool faceUp) {
  constexpr int kPoints = 13;
  static const char* const colors[] = {"diamond", "club", "heart", "spade"};
  const int color = id / kPoints, point = id % kPoints + 1;
  if (!faceUp) return "lord_card_club_pb.png";
  if (color == std::ssize(colors)) return textf("lord_card_joker_%d.png", point);
  return textf("lord_card_%s_%d.png", colors[color], point);
}

}  // namespace

CardPoker::CardPoker(int id, bool faceUp) : Sprite(pictureOf(std::clamp(id, 0, 53), faceUp)) {}

void CardHand::setCards(const std::vector<int>& cards, bool faceUp,
                        std::function<void(int id)> tapped) {
  const float pitch = faceUp ? 70 : 50;
  removeAllChildren();
  for (size_t i = 0; i < std::min(cards.size(), kMost); ++i) {
    Node& card = addChild(make<CardPoker>(cards[i], faceUp));
    card.setPosition(float(i) * pitch, 0);
    if (faceUp && tapped) onTap(card, [tapped, id = cards[i]] { tapped(id); });
  }
}
