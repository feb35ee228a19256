// Whose day brought the great sage the most.
#include "module/kelpora/script/zones/ZoneRank.h"

namespace {

const bool rank = addZoneRank(
    "popupDragonPalace", {3, "积分排行", nullptr, "monkeyscore"},
    {.request = "fish_monkey_score_rank_info",
     .own = "dayMonkeyScore",
     .asksAgain = 5,
     .wantsNames = true,
     .shop = "popupMonkeyKingGift",
     .rules = {"猴王闹海和砸龙蛋可获得大圣积分。", "当日获得的大圣积分自动参与当日的积分排行。",
               "排行每日0:00结算，奖励在结算后10分钟内通过邮件发放。"}});

}  // namespace
