/*
 * Defines the sort order of wearables, with ownership taken from the shop data.
 */
#include "module/kelpora/script/data/Wardrobe.h"

#include <tuple>

#include "module/hall2/script/data/ShopData.h"

bool Wearable::isOwned() const { return ShopData::hasItem(growId); }

bool isSortedBefore(const Wearable& a, const Wearable& b) {
  // false sorts before true, so owned items lead. The minus sign puts condition 5 before condition
  // 3.
  const auto sortKey = [](const Wearable& item) {
    return std::tuple(!item.isOwned(), item.unlockType, -item.unlockCondition);
  };
  return sortKey(a) < sortKey(b);
}
