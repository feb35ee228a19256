// The pirates' score, which the player gets from the ghost ship: its daily ranking, and the
// treasuries that it opens.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/zones/ZoneRank.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"

namespace {

// Registers two pages under "SpecialPlay", a daily ranking by score and a page of treasuries to
// open, by handing settings to the shared zone helpers. They take the orders 3 and 4, after the
// ship's page with 1 and the boxes' page with 2, and both have the same guide step.
constexpr int kGuideStep = 204;

const bool isRankPageAdded = addZoneRank(
    "SpecialPlay",
    {.order = 3, .title = "宝库排行", .feature = "treasuryRank", .guideStep = kGuideStep},
    {.request = "fish_shipmaster_score_rank_info",
     .ownScoreField = "dayShipmasterScore",
     .showsUnnamedAsVacant = true,
     .shopPopup = "popupPirateTreasuryGift",
     .rulesKey = "PiratesRankRule"});

// Names and pictures belong together by position: the first name goes with box_silver.png. A
// further treasury needs an entry in both lists.
const bool isTreasurePageAdded =
    addZoneTreasures("SpecialPlay", {.order = 4, .title = "海盗宝库", .guideStep = kGuideStep},
                     {.request = "shipmaster_treasure_info",
                      .treasuresField = "treasureInfo",
                      .openRequest = "shipmaster_treasure_open",
                      .typeField = "treasureId",
                      .scoreId = Grow::Pirate_Integral,
                      .tooFewText = "海盗积分不足，开船能获得海盗积分!",
                      .names = {"白银宝库", "黄金宝库", "珍宝宝库"},
                      .pictures = {"game/shows/box_silver.png",
                                   "kelpora/res/zones/pirates/gold.png", "game/shows/box_gem.png"},
                      .sortsPrizes = true});

}  // namespace
