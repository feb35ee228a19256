// Playing cards: one, and a hand of them. Cards are 0 to 53: each colour from ace to king, and the
// two jokers.
#pragma once

#include <functional>
#include <vector>

#include "engine/draw/Sprite.h"

class CardPoker : public Sprite {
 public:
  explicit CardPoker(int id, bool faceUp = true);
};

class CardHand : public Node {
 public:
  static constexpr size_t kMost = 13;

  // A card that is turned up tells when it is tapped.
  void setCards(const std::vector<int>& cards, bool faceUp,
                std::function<void(int id)> tapped = {});
};
