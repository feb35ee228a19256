// The treasure caves of the dragons, which the player opens with the great sage's score. The great
// sage is the monkey king.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"

namespace {

const bool isTreasurePageAdded = addZoneTreasures(
    "popupDragonPalace", {4, "龙洞夺宝"},
    {.request = "fish_monkey_dragon_cave_info",
     .treasuresField = "dragonCaveCostInfo",
     .openRequest = "fish_monkey_dragon_cave_open",
     .typeField = "dragonCaveType",
     .scoreId = Grow::monkey_Integral,
     .tooFewText = "您的大圣积分不足！",
     .names = {"青龙洞", "赤龙洞", "紫龙洞", "金龙洞"},
     .pictures = {"kelpora/res/zones/monkey/green.png", "kelpora/res/zones/monkey/red.png",
                  "kelpora/res/zones/monkey/purple.png", "kelpora/res/zones/monkey/gold.png"},
     .preselectsBest = true});

}  // namespace
