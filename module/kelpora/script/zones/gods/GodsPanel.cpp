// The panel of the gods' zone: the gods' score, which opens their shrines.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"
#include "module/kelpora/script/zones/gods/YaoChi.h"

namespace {

const bool isPanelAdded =
    addZonePanel("Node_yaoChiShenDi", {.itemIds = {Grow::YuZhi_Score}, .isGlowing = [] {
                                         return hasClaimableGift() || canCombineEdicts() ||
                                                canOpenBestTreasure("popupYaoChiShenDi");
                                       }});

}  // namespace
