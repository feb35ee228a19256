// The pirates' score, which the player gets from the ghost ship: its daily ranking, and the
// treasuries that it opens.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/zones/ZoneRank.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"

namespace {

constexpr int kGuide = 204;

const bool rank = addZoneRank("SpecialPlay", {3, "宝库排行", nullptr, "treasuryRank", kGuide},
                              {.request = "fish_shipmaster_score_rank_info",
                               .own = "dayShipmasterScore",
                               .unnamedIsFree = true,
                               .shop = "popupPirateTreasuryGift",
                               .rules = "PiratesRankRule"});

const bool treasuries =
    addZoneTreasures("SpecialPlay", {4, "海盗宝库", nullptr, "", kGuide},
                     {.request = "shipmaster_treasure_info",
                      .list = "treasureInfo",
                      .open = "shipmaster_treasure_open",
                      .type = "treasureId",
                      .score = Grow::Pirate_Integral,
                      .tooFew = "海盗积分不足，开船能获得海盗积分!",
                      .names = {"白银宝库", "黄金宝库", "珍宝宝库"},
                      .pictures = {"game/shows/box_silver.png",
                                   "kelpora/res/zones/pirates/gold.png", "game/shows/box_gem.png"},
                      .sorts = true});

}  // namespace
