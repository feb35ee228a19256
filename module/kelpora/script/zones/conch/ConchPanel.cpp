// The panel of the dragon's treasure: the player's conches, and the exchanges that are left today.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/zones/ZonePanel.h"

namespace {

const bool isPanelAdded = addZonePanel(
    "Node_conch",
    {.itemIds = {Grow::KVOR_CONCH_ID},
     .popupKey = "popupdragonruls",
     .button = {.getText = [] {
       return "兑换:" + std::to_string(std::max<int64_t>(0, FishRooms::getDragonConchTimes())) +
              "次";
     }}});

}  // namespace
