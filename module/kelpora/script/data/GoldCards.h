// The names and values of the cards in the gold medal game.
#pragma once

#include <cstdint>
#include <string>

#include "engine/core/Value.h"

struct GoldCard {
  std::string name;
  int64_t value;
};
GoldCard goldCard(int growId);  // "" and 0 if the item isn't a card
int64_t valueOfGoldCards(const Value& growIds);
