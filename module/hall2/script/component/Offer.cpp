#include "module/hall2/script/component/Offer.h"

#include "module/hall2/script/data/Data.h"
#include "module/public/script/mvc/ViewBase.h"

void endWhenBought(ViewBase& offer, int goodsGroup) {
  data().showAward.filed.connect(&offer, [&offer, goodsGroup](int group) {
    if (group != goodsGroup) return;
    offer.closed = {};
    offer.removeSelf();
  });
}
