// Somebody has reached a new player level. The store that the game comes from hears of an own one.
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/utils/Items.h"
#include "module/sdk/util/VQInterface.h"

static const bool rankUps = Room::hears({
    {"fish_player_upgrade_award",
     [](Room& room, SeatRecord& seat, const Value& news) {
       seat.gameRank = int(news["playerLevel"].toInt());
       if (seat.isSelf) {
         data().player.setGrow(Grow::KVOR_PLAYER_LV, seat.gameRank);
         vqInterface().report("levelUp");
       } else {
         for (const Value& item : itemsOf(news["awardGrowId"], news["awardGrowCnt"]))
           seat.win(int(item["growId"].toInt()), item["value"].toInt()).giveBack();
       }
       room.changed(seat);
     }},
});
