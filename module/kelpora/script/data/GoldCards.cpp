/*
 * Looks up gold medal cards by item id and adds up their values.
 */
#include "module/kelpora/script/data/GoldCards.h"

GoldCard goldCard(int growId) {
  static const GoldCard cards[] = {{"通吃牌", 0},      {"黑桃A", 200'000},  {"方块2", 300'000},
                                   {"红桃3", 350'000}, {"梅花4", 400'000},  {"红桃5", 450'000},
                                   {"黑桃6", 500'000}, {"方块7", 550'000},  {"红桃8", 600'000},
                                   {"梅花9", 650'000}, {"黑桃10", 700'000}, {"方块J", 800'000},
                                   {"黑桃Q", 900'000}, {"红桃K", 1'000'000}};
  constexpr int kFirstCardId = 1001720;
  // The position in the list is the id minus the first id, so the order matters: 1001724 gives
  // 梅花4. Smaller ids wrap to huge numbers and fail the same range check.
  const auto index = size_t(growId - kFirstCardId);
  return index < std::size(cards) ? cards[index] : GoldCard{"", 0};
}

int64_t valueOfGoldCards(const Value& growIds) {
  int64_t totalValue = 0;
  // Repeated cards count each time, other items add 0.
  for (const Value& growId : growIds) totalValue += goldCard(int(growId.toInt())).value;
  return totalValue;
}
