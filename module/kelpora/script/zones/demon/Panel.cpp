// The sea monster's scales turn over cards, its score opens caves.
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/zones/ZoneNews.h"
#include "module/kelpora/script/zones/ZonePanel.h"

namespace {

// Exactly 10'000 scales are enough. The glow and the button share this test, so the button is
// never ready without the panel glowing.
bool canDraw() {
  constexpr int64_t kScales = 10'000;
  return data().player.grow(Grow::DemonLin_ID) >= kScales;
}

const bool panel = addZonePanel(
    "Node_demonLin",
    {.items = {Grow::DemonLin_ID},
     .glows =
         [] {
           return canDraw() ||
                  reachesDearest(data().zones.get("fish_demon_cave_info")["demonCaveCostInfo"],
                                 Grow::Demon_Integral);
         },
     .button = {.text = "抽奖", .isReady = canDraw}});

// The glow above reads this reply from data().zones, so it has to be kept there when it arrives.
const bool news = Room::hears({keeps("fish_demon_cave_info"), sets("fish_demon_cave_info")});

}  // namespace
