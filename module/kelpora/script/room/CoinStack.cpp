/*
 * Calculates place and delay of each coin, with the columns centred on the catch; without coins
 * the result is empty.
 */
#include "module/kelpora/script/room/CoinStack.h"

std::vector<StackedCoin> coinStack(int coins) {
  constexpr float kStep = 40, kBottomGap = 15;
  constexpr double kCoinInterval = 1 / 30.;
  // The division rounds up: 9 coins need 5 columns, the last half full.
  const int rows = coins > 8 ? 2 : 1, columns = (coins + rows - 1) / rows;
  std::vector<StackedCoin> stack;
  for (int i = 0; i < coins; ++i) {
    const int column = i / rows, row = i % rows;
    stack.push_back(
        {{kStep * (float(column) - float(columns - 1) / 2), kStep * float(row + 1) + kBottomGap},
         kCoinInterval * (i + 1)});
  }
  return stack;
}
