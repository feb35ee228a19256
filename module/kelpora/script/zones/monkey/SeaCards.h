// The cards of the monkey king's fight against the sea. The server says which sailors he beats and
// how many of them; the two hands, of which the player opens one, both hold just those.
#pragma once

#include <string>
#include <string_view>

struct SeaGame {
  int sailor;  // 1 to 5, the shrimp to the octopus
  int beaten;  // 3 to 5 of him
  bool isBig;  // without shrimps, unless they are beaten
};

inline constexpr size_t kSeaHand = 5;  // cards

// The sailors of both hands, a digit each; "" for what no hand can hold.
std::string dealSea(const SeaGame& game);
bool fitsSea(const SeaGame& game, std::string_view cards);
