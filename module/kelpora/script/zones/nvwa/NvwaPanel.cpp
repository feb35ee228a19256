// Six kinds of beads, and whether they or the day's tasks have earned something.
#include "engine/action/Actions.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/ZoneData.h"
#include "module/hall2/script/utils/Awards.h"
#include "module/kelpora/script/zones/ZonePanel.h"
#include "module/sdk/pb/Cmd.h"

namespace {

const bool panel = addZonePanel(
    "Node_nvWaSecretSea", {.items = {Grow::Sheng_LingZhu, Grow::Shui_LingZhu, Grow::Huo_LingZhu,
                                     Grow::Feng_LingZhu, Grow::Lei_LingZhu, Grow::Tu_LingZhu},
                           .glows = [] {
                             const ZoneData& zones = data().zones;
                             return zones.checkWuLingZhiLiCanGetAward() || zones.hasWishTask() ||
                                    zones.hasWishStage();
                           }});

const bool news = Room::hears({
    {"spirit_power_info", [](Room&, const Value& info) { data().zones.keep("spiritPower", info); }},
    {"nuwa_task_info",
     [](Room& room, const Value& info) {
       data().zones.setNWMHTQFLInfoMsg(info);
       // The next day has its own.
       constexpr int kNextDay = 7306;
       room.stopActionByTag(kNextDay);
       room.runAction(
           sequence(wait(double(secondsToNextDay() + 1)), call([] { cmd("nuwa_task_info"); })),
           kNextDay);
     }},
});

}  // namespace
