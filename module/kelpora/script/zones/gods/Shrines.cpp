// The gods' score opens their shrines.
#include "module/kelpora/script/zones/ZoneCaves.h"
#include "module/kelpora/script/zones/gods/YaoChi.h"

namespace {

constexpr const char *kShrines = "fish_god_cave_info", *kOpen = "fish_god_cave_open";

const bool news = Room::hears({keeps(kShrines), sets(kShrines), adds(kOpen)});

const bool shrines = addZoneCaves(
    "popupYaoChiShenDi", {4, "众神神龛", canOpenShrine},
    {.request = kShrines,
     .list = "godCaveCostInfo",
     .open = kOpen,
     .type = "godCaveType",
     .score = Grow::YuZhi_Score,
     .tooFew = "您的玉旨积分不足！",
     .names = {"金光神龛", "紫霞神龛", "赤焰神龛"},
     .pictures = {"kelpora/res/zones/gods/gold.png", "kelpora/res/zones/gods/purple.png",
                  "kelpora/res/zones/gods/red.png"}});

}  // namespace

bool canOpenShrine() {
  return reachesDearest(data().zones.get(kShrines)["godCaveCostInfo"], Grow::YuZhi_Score);
}
