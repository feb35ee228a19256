/*
 * Finds equipped items whose time is over and requests their removal once, not at each check.
 */
#include "module/kelpora/script/guns/ExpiryWatch.h"

#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"

bool ExpiryWatch::isExpired(int growId) {
  // An item that the player doesn't own isn't counted as expired.
  return data().player.count(growId) != 0 && ShopData::getItemLastTime(growId) == 0;
}

void ExpiryWatch::check() {
  for (EquipmentSlot& slot : slots_) {
    const int growId = slot.getEquippedId();
    const bool mustRemove = growId && isExpired(growId);
    if (mustRemove && slot.requestedRemovalId != growId) slot.requestRemoval();
    // Going back to 0 lets the same item be removed again if it expires another time.
    slot.requestedRemovalId = mustRemove ? growId : 0;
  }
}
