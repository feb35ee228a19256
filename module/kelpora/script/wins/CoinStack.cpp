/*
 * Computes a centered grid of coins, 40 points apart, and their delays.
 */
#include "module/kelpora/script/wins/CoinStack.h"

std::vector<StackedCoin> coinStack(int coinCount) {
  constexpr float kCoinStep = 40, kBottomGap = 15;
  constexpr double kCoinInterval = 1 / 30.;
  // Rounds up. With 10 coins there are 5 columns, and i = 3 gets column 1, row 1, offset {-40,
  // 95}.
  const int rowCount = coinCount > 8 ? 2 : 1, columnCount = (coinCount + rowCount - 1) / rowCount;
  std::vector<StackedCoin> stack;
  for (int i = 0; i < coinCount; ++i) {
    const int column = i / rowCount, row = i % rowCount;
    stack.push_back({{kCoinStep * (float(column) - float(columnCount - 1) / 2),
                      kCoinStep * float(row + 1) + kBottomGap},
                     kCoinInterval * (i + 1)});
  }
  return stack;
}
