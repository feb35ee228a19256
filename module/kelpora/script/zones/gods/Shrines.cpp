// The shrines of the gods, which the player opens with the gods' score.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"

namespace {

const bool shrines = addZoneTreasures(
    "popupYaoChiShenDi", {4, "众神神龛"},
    {.request = "fish_god_cave_info",
     .listField = "godCaveCostInfo",
     .openRequest = "fish_god_cave_open",
     .typeField = "godCaveType",
     .score = Grow::YuZhi_Score,
     .tooFew = "您的玉旨积分不足！",
     .names = {"金光神龛", "紫霞神龛", "赤焰神龛"},
     .pictures = {"kelpora/res/zones/gods/gold.png", "kelpora/res/zones/gods/purple.png",
                  "kelpora/res/zones/gods/red.png"},
     .startsAtBest = true});

}  // namespace
