// The shrines of the gods, which the player opens with the gods' score.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"

namespace {

const bool isTreasurePageAdded = addZoneTreasures(
    "popupYaoChiShenDi", {4, "众神神龛"},
    {.request = "fish_god_cave_info",
     .treasuresField = "godCaveCostInfo",
     .openRequest = "fish_god_cave_open",
     .typeField = "godCaveType",
     .scoreId = Grow::YuZhi_Score,
     .tooFewText = "您的玉旨积分不足！",
     .names = {"金光神龛", "紫霞神龛", "赤焰神龛"},
     .pictures = {"kelpora/res/zones/gods/gold.png", "kelpora/res/zones/gods/purple.png",
                  "kelpora/res/zones/gods/red.png"},
     .preselectsBest = true});

}  // namespace
