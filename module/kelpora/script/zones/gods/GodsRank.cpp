// Who got the most of the gods' score in a day.
#include "module/kelpora/script/zones/ZoneRank.h"

namespace {

const bool rank = addZoneRank("popupYaoChiShenDi", {3, "玉旨排行"},
                              {.request = "fish_god_score_rank_info",
                               .own = "dayGodScore",
                               .asksAgain = 10,
                               .wantsNames = true,
                               .shop = "popupYaoChiShenDiGift",
                               .rules = {"玩家可通过派遣信使和部分神明玩法获得玉旨积分。",
                                         "当日获得的玉旨积分会自动参与玉旨排行。",
                                         "每日0:00进行结算，结算后10分钟内将通过邮件发放奖励。"}});

}  // namespace
