// The panel of the sea monster's cave, where scales pay for cards and the score opens treasures.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"
#include "module/kelpora/script/zones/demon/DemonCave.h"

namespace {

const bool isPanelAdded = addZonePanel(
    "Node_demonLin",
    {.itemIds = {Grow::DemonLin_ID},
     .isGlowing = [] { return canDrawCards() || canOpenBestTreasure("popupSeaMonsterCave"); },
     .button = {.text = "抽奖", .isReady = canDrawCards}});

}  // namespace

bool canDrawCards() {
  constexpr int64_t kMinDemonScales = 10'000;
  return data().player.count(Grow::DemonLin_ID) >= kMinDemonScales;
}
