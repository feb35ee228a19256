// Whose day brought the most of the dragon's score.
#include "module/kelpora/script/zones/ZoneRank.h"

namespace {

const bool rank = addZoneRank(
    "ColorExchange", {4, "积分排行", nullptr, "dragonscore", 304},
    {.request = "fish_dragon_score_rank_info",
     .own = "dayDragonScore",
     .score = "score",
     .places = 15,
     .amounts = kWholeAward,
     .shop = "popupDragonIntegralGift",
     .rules = {"兑换花色牌的同时可获得神龙积分。", "当日获得的神龙积分自动参与当日的积分排行。",
               "排行每日0:00结算，奖励在结算后10分钟内通过邮件发放。"}});

}  // namespace
