// Playing cards: a single card, and a hand of cards. A card is a number from 0 to 53: diamonds,
// clubs, hearts and spades, each from ace to king, then the two jokers.
#pragma once

#include <functional>
#include <vector>

#include "engine/node/Sprite.h"

class CardPoker : public Sprite {
 public:
  explicit CardPoker(int cardId, bool isFaceUp = true);
};

class CardHand : public Node {
 public:
  static constexpr size_t kMaxCards = 13;

  // `onCardTapped` is called when the player taps a card that is face up.
  void setCards(const std::vector<int>& cardIds, bool isFaceUp,
                std::function<void(int cardId)> onCardTapped = {});
};
