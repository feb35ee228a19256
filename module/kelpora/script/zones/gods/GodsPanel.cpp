// The panel of the gods' zone: the decrees, which open the gods' shrines.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"
#include "module/kelpora/script/zones/gods/YaoChi.h"

namespace {

const bool panel =
    addZonePanel("Node_yaoChiShenDi", {.items = {Grow::YuZhi_Score}, .glows = [] {
                                         return hasGift() || canCompound() ||
                                                canOpenTreasures("popupYaoChiShenDi");
                                       }});

}  // namespace
