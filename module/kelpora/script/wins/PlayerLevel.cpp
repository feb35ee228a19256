// Handles a new player level. If the player himself has reached it, an animation is shown and the
// app store gets a report.
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/util/VQInterface.h"

static const bool areHandlersAdded = Room::addHandlers({
    {"fish_player_upgrade_award",
     [](Room& room, SeatRecord& seat, const Value& message) {
       seat.playerLevel = int(message["playerLevel"].toInt());
       Winnings winnings(room, seat, itemsOf(message["awardGrowId"], message["awardGrowCnt"]));
       if (seat.isSelf) {
         data().player.setGrow(Grow::KVOR_PLAYER_LV, seat.playerLevel);
         vqInterface().report("levelUp");
         sounds().playEffect("UpgradeEffect");
         room.part<WinAnimations>()->showLevelUp(std::move(winnings), seat.playerLevel);
       }
       room.seatChanged(seat);
     }},
});
