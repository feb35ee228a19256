// The panel of the dragon's treasure: the player's conches, and the exchanges that are left today.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/FishRooms.h"
#include "module/kelpora/script/zones/ZonePanel.h"

namespace {

const bool panel = addZonePanel(
    "Node_conch",
    {.items = {Grow::KVOR_CONCH_ID},
     .popup = "popupdragonruls",
     .button = {.getText = [] {
       return "兑换:" + std::to_string(std::max<int64_t>(0, FishRooms::getDragonConchTimes())) +
              "次";
     }}});

}  // namespace
