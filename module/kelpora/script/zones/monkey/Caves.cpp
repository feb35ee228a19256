// The great sage's score opens the caves in which the dragons keep their treasures.
#include "module/kelpora/script/zones/ZoneCaves.h"
#include "module/kelpora/script/zones/monkey/Palace.h"

namespace {

constexpr const char* kCaves = "fish_monkey_dragon_cave_info";

const bool news = Room::hears({
    keeps(kCaves),
    sets(kCaves),
    adds("fish_monkey_dragon_cave_open"),
});

const bool caves = addZoneCaves(
    "popupDragonPalace", {4, "龙洞夺宝", canOpenCave},
    {.request = kCaves,
     .list = "dragonCaveCostInfo",
     .open = "fish_monkey_dragon_cave_open",
     .type = "dragonCaveType",
     .score = Grow::monkey_Integral,
     .tooFew = "您的大圣积分不足！",
     .names = {"青龙洞", "赤龙洞", "紫龙洞", "金龙洞"},
     .pictures = {"kelpora/res/zones/monkey/green.png", "kelpora/res/zones/monkey/red.png",
                  "kelpora/res/zones/monkey/purple.png", "kelpora/res/zones/monkey/gold.png"}});

}  // namespace

bool canOpenCave() {
  return reachesDearest(data().zones.get(kCaves)["dragonCaveCostInfo"], Grow::monkey_Integral);
}
