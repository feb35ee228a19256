#include "module/kelpora/script/data/Wardrobe.h"

#include <tuple>

#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ShopData.h"

bool Wearable::isOwned() const {
  const int64_t left = ShopData::getItemLastTime(growId);
  return growId == Grow::KELPORA_GROW_GUN1 || left > 0 || left == ShopData::Permanent;
}

bool standsBefore(const Wearable& a, const Wearable& b) {
  const auto rank = [](const Wearable& thing) {
    return std::tuple(!thing.isOwned(), thing.unlockType, -thing.unlockCondition);
  };
  return rank(a) < rank(b);
}
