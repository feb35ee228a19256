// The panel of the sea monster's cave, where scales pay for cards and the score opens treasures.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"
#include "module/kelpora/script/zones/demon/Cave.h"

namespace {

const bool panel =
    addZonePanel("Node_demonLin",
                 {.items = {Grow::DemonLin_ID},
                  .glows = [] { return canDrawCards() || canOpenTreasures("popupSeaMonsterCave"); },
                  .button = {.text = "抽奖", .isReady = canDrawCards}});

}  // namespace

bool canDrawCards() {
  constexpr int64_t kMinScales = 10'000;
  return data().player.grow(Grow::DemonLin_ID) >= kMinScales;
}
