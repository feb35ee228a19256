// The panel of the secret sea: six kinds of beads. It glows if the player can claim something.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/kelpora/script/zones/nvwa/SecretSea.h"

namespace {

const bool isPanelAdded =
    addZonePanel("Node_nvWaSecretSea",
                 {.itemIds = {Grow::Sheng_LingZhu, Grow::Shui_LingZhu, Grow::Huo_LingZhu,
                              Grow::Feng_LingZhu, Grow::Lei_LingZhu, Grow::Tu_LingZhu},
                  .isGlowing = [] { return canClaimSpiritPower() || canClaimTaskReward(); }});

}  // namespace
