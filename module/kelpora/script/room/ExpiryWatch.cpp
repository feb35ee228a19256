#include "module/kelpora/script/room/ExpiryWatch.h"

#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ShopData.h"

bool ExpiryWatch::isOver(int growId) {
  return data().player.grow(growId) != 0 && ShopData::getItemLastTime(growId) == 0;
}

void ExpiryWatch::look() {
  for (Thing& thing : things_) {
    const int worn = thing.worn();
    const bool over = worn && isOver(worn);
    if (over && thing.taken != worn) thing.takeOff();
    thing.taken = over ? worn : 0;
  }
}
