// The pirates' score, which the player gets from the ghost ship: its daily ranking, and the
// treasuries that it opens.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/zones/ZoneRank.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"

namespace {

constexpr int kGuideStep = 204;

const bool rank = addZoneRank("SpecialPlay", {3, "宝库排行", nullptr, "treasuryRank", kGuideStep},
                              {.request = "fish_shipmaster_score_rank_info",
                               .ownScoreField = "dayShipmasterScore",
                               .unnamedIsFree = true,
                               .shopPopup = "popupPirateTreasuryGift",
                               .rulesKey = "PiratesRankRule"});

const bool treasuries =
    addZoneTreasures("SpecialPlay", {4, "海盗宝库", nullptr, "", kGuideStep},
                     {.request = "shipmaster_treasure_info",
                      .listField = "treasureInfo",
                      .openRequest = "shipmaster_treasure_open",
                      .typeField = "treasureId",
                      .score = Grow::Pirate_Integral,
                      .tooFew = "海盗积分不足，开船能获得海盗积分!",
                      .names = {"白银宝库", "黄金宝库", "珍宝宝库"},
                      .pictures = {"game/shows/box_silver.png",
                                   "kelpora/res/zones/pirates/gold.png", "game/shows/box_gem.png"},
                      .sortsPrizes = true});

}  // namespace
