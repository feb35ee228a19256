#include "module/kelpora/script/zones/monkey/SeaCards.h"

#include <algorithm>
#include <vector>

#include "module/public/script/utils/Random.h"

namespace {

// The first two cards of a hand: + is the beaten sailor, - another one. `share` is the probability
// in percent.
struct Opening {
  int share;
  const char* cards;
};
const std::vector<Opening>& openings(int beaten) {
  static const std::vector<Opening> kThree{{28, "-+"}, {27, "+-"}, {15, "--"}, {30, "++"}},
      kFour{{35, "-+"}, {36, "+-"}, {29, "++"}}, kFive{{100, "++"}}, kNone;
  return beaten == 3 ? kThree : beaten == 4 ? kFour : beaten == 5 ? kFive : kNone;
}

std::string hand(const SeaGame& game) {
  int drawn = randomBetween(1, 100);
  std::string marks;
  for (const Opening& opening : openings(game.beaten))
    if (marks.empty() && (drawn -= opening.share) <= 0) marks = opening.cards;
  if (marks.empty()) return "";
  marks.append(size_t(game.beaten - std::ranges::count(marks, '+')), '+');
  marks.resize(kSeaHand, '-');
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
  const std::string first = hand(game);  // a separate statement, to fix the order of the two calls
  return first + hand(game);
}

bool fitsSea(const SeaGame& game, std::string_view cards) {
  const auto holds = [&](std::string_view hand) {
    return std::ranges::count(hand, char('0' + game.sailor)) == game.beaten;
  };
  return cards.size() == 2 * kSeaHand &&
         std::ranges::all_of(cards, [](char card) { return card >= '1' && card <= '5'; }) &&
         holds(cards.substr(0, kSeaHand)) && holds(cards.substr(kSeaHand));
}
