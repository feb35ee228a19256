/*
 * Deals two random hands with exactly as many beaten sailors as the game demands, and checks
 * whether saved hands fit a game. A weighted draw picks the pattern of the first two cards, then
 * the missing beaten sailors follow and others fill the rest. Both hands are in one string of
 * digits from 1 to 5.
 */
#include "module/kelpora/script/zones/monkey/SeaCards.h"

#include <algorithm>
#include <vector>

#include "module/public/script/utils/Random.h"

namespace {

// The first two cards of a hand: + is the beaten sailor, - another one. `chancePercent` is
// the probability.
struct HandStart {
  int chancePercent;
  const char* cards;
};
const std::vector<HandStart>& handStarts(int beatenCount) {
  static const std::vector<HandStart> kThreeBeaten{{28, "-+"}, {27, "+-"}, {15, "--"}, {30, "++"}},
      kFourBeaten{{35, "-+"}, {36, "+-"}, {29, "++"}}, kFiveBeaten{{100, "++"}}, kNoStarts;
  return beatenCount == 3   ? kThreeBeaten
         : beatenCount == 4 ? kFourBeaten
         : beatenCount == 5 ? kFiveBeaten
                            : kNoStarts;
}

std::string dealHand(const SeaGame& game) {
  int randomPercent = randomBetween(1, 100);
  std::string cards;
  // Subtracts the chances until the draw is used up. With 3 beaten sailors, a draw of 50 becomes
  // 22 and then -5, which picks "+-". The chances of each filled list add up to 100, so one start
  // is always found.
  for (const HandStart& start : handStarts(game.beatenCount))
    if (cards.empty() && (randomPercent -= start.chancePercent) <= 0) cards = start.cards;
  if (cards.empty()) return "";
  // With 3 beaten sailors, "-+" becomes "-+++".
  cards.append(size_t(game.beatenCount - std::ranges::count(cards, '+')), '+');
  cards.resize(kCardsPerHand, '-');
  for (char& card : cards) {
    int sailorType = game.beatenSailorType;
    // Draws again until the sailor isn't the beaten one, otherwise the hand would hold too many of
    // those.
    while (card == '-' && sailorType == game.beatenSailorType)
      sailorType = randomBetween(game.isBig ? 2 : 1, 5);
    card = char('0' + sailorType);
  }
  return cards;
}

}  // namespace

std::string dealHands(const SeaGame& game) {
  if (game.beatenSailorType < 1 || game.beatenSailorType > 5) return "";
  // A separate statement, to fix the order of the two calls.
  const std::string firstHand = dealHand(game);
  return firstHand + dealHand(game);
}

bool cardsFitGame(const SeaGame& game, std::string_view cards) {
  const auto hasBeatenCards = [&](std::string_view hand) {
    return std::ranges::count(hand, char('0' + game.beatenSailorType)) == game.beatenCount;
  };
  // The size is checked first, because substr() throws if it starts beyond the end.
  return cards.size() == 2 * kCardsPerHand &&
         std::ranges::all_of(cards, [](char card) { return card >= '1' && card <= '5'; }) &&
         hasBeatenCards(cards.substr(0, kCardsPerHand)) &&
         hasBeatenCards(cards.substr(kCardsPerHand));
}
