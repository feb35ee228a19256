/*
 * Compares each equipped item with its remaining time; removedId keeps a repeated check from
 * asking again until the id changes or is no longer expired.
 */
#include "module/kelpora/script/room/ExpiryWatch.h"

#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"

bool ExpiryWatch::isExpired(int growId) {
  return data().player.grow(growId) != 0 && ShopData::getItemLastTime(growId) == 0;
}

void ExpiryWatch::check() {
  for (Item& item : items_) {
    const int id = item.equippedId();
    const bool mustRemove = id && isExpired(id);
    if (mustRemove && item.removedId != id) item.takeOff();
    item.removedId = mustRemove ? id : 0;
  }
}
