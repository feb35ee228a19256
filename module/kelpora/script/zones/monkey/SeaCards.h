// Deals the cards for the monkey king's fight against the sea. The server decides which sailor is
// beaten, and how many of them. Both hands contain exactly these, so it doesn't matter which one
// the player opens.
#pragma once

#include <string>
#include <string_view>

struct SeaGame {
  int beatenSailorType;  // 1 to 5, the shrimp to the octopus
  int beatenCount;       // how many of them, 3 to 5
  bool isBig;            // a big game: the other cards are no shrimps
};

inline constexpr size_t kCardsPerHand = 5;

// The sailors on the cards of both hands, one digit each. "" if the game isn't possible.
std::string dealHands(const SeaGame& game);
bool cardsFitGame(const SeaGame& game, std::string_view cards);
