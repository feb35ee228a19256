#include "module/kelpora/script/zones/monkey/SeaCards.h"

#include <algorithm>
#include <vector>

#include "module/public/script/utils/Random.h"

namespace {

// The first two cards of a hand: + is the beaten sailor, - another one. `percent` is the
// probability.
struct Opening {
  int percent;
  const char* cards;
};
const std::vector<Opening>& openings(int beatenCount) {
  static const std::vector<Opening> kThree{{28, "-+"}, {27, "+-"}, {15, "--"}, {30, "++"}},
      kFour{{35, "-+"}, {36, "+-"}, {29, "++"}}, kFive{{100, "++"}}, kNone;
  return beatenCount == 3 ? kThree : beatenCount == 4 ? kFour : beatenCount == 5 ? kFive : kNone;
}

std::string dealHand(const SeaGame& game) {
  int randomPercent = randomBetween(1, 100);
  std::string marks;
  for (const Opening& opening : openings(game.beatenCount))
    if (marks.empty() && (randomPercent -= opening.percent) <= 0) marks = opening.cards;
  if (marks.empty()) return "";
  marks.append(size_t(game.beatenCount - std::ranges::count(marks, '+')), '+');
  marks.resize(kCardsPerHand, '-');
  for (char& card : marks) {
    int sailor = game.sailor;
    while (card == '-' && sailor == game.sailor) sailor = randomBetween(game.isBig ? 2 : 1, 5);
    card = char('0' + sailor);
  }
  return marks;
}

}  // namespace

std::string dealSea(const SeaGame& game) {
  if (game.sailor < 1 || game.sailor > 5) return "";
  // A separate statement, to fix the order of the two calls.
  const std::string firstHand = dealHand(game);
  return firstHand + dealHand(game);
}

bool fitsSea(const SeaGame& game, std::string_view cards) {
  const auto hasBeatenCards = [&](std::string_view hand) {
    return std::ranges::count(hand, char('0' + game.sailor)) == game.beatenCount;
  };
  return cards.size() == 2 * kCardsPerHand &&
         std::ranges::all_of(cards, [](char card) { return card >= '1' && card <= '5'; }) &&
         hasBeatenCards(cards.substr(0, kCardsPerHand)) &&
         hasBeatenCards(cards.substr(kCardsPerHand));
}
