/*
 * Builds one-item prices and compares prices with the item counts in the player's data, reading
 * them anew at each call.
 */
#include "module/kelpora/script/data/Prices.h"

#include <algorithm>

#include "module/hall2/script/data/Data.h"

Value priceIn(int growId, int64_t amount) {
  return Value::list({{{"growId", growId}, {"value", amount}}});
}

bool canAfford(const Value& price) {
  return std::ranges::all_of(price, [](const Value& item) {
    return data().player.count(int(item["growId"].toInt())) >= item["value"].toInt();
  });
}

bool canAffordMostExpensive(const Value& offers, int scoreId) {
  // -1 means "none yet", so a cost of 0 still counts as the first. Relies on ascending costs: with
  // 10, 50, 100 the later cost replaces the earlier one, and the score is compared with 100.
  int64_t firstCost = -1, lastCostAboveFirst = -1;
  for (const Value& offer : offers) {
    if (!offer.has("needCostScore")) continue;
    const int64_t cost = offer["needCostScore"].toInt();
    if (firstCost < 0)
      firstCost = cost;
    else if (cost >= firstCost)
      lastCostAboveFirst = cost;
  }
  return lastCostAboveFirst >= 0 && data().player.count(scoreId) >= lastCostAboveFirst;
}
