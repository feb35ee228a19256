#include "module/kelpora/script/data/Wardrobe.h"

#include <tuple>

#include "module/hall2/script/data/ShopData.h"

bool Wearable::isOwned() const { return ShopData::hasItem(growId); }

bool standsBefore(const Wearable& a, const Wearable& b) {
  const auto rank = [](const Wearable& thing) {
    return std::tuple(!thing.isOwned(), thing.unlockType, -thing.unlockCondition);
  };
  return rank(a) < rank(b);
}
