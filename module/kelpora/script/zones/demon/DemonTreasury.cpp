// The score of the sea monster's cave: its daily ranking, and the treasures that it opens.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/zones/ZoneRank.h"
#include "module/kelpora/script/zones/ZoneTreasures.h"

namespace {

// The order 3 puts the ranking between the shop and the treasures. Its score is a daily one, read
// from the player's own field in the reply.
const bool isRankPageAdded =
    addZoneRank("popupSeaMonsterCave", {.order = 3, .title = "妖王排行", .feature = "demonscore"},
                {.request = "fish_demon_score_rank_info",
                 .ownScoreField = "dayDemonScore",
                 .placeCount = 15,
                 .amountStyle = kNoDecimalsAmountStyle,
                 .shopPopup = "popupSeaMonsterCaveGift",
                 .rulesKey = "DemonRankRule"});

// Names and pictures are matched by position, coral, pearl and king, so both lists must keep the
// same order. The treasures are paid with Demon_Integral, the score whose changes also make the
// shop reload.
const bool isTreasurePageAdded = addZoneTreasures(
    "popupSeaMonsterCave", {4, "妖王宝藏"},
    {.request = "fish_demon_cave_info",
     .treasuresField = "demonCaveCostInfo",
     .openRequest = "fish_demon_cave_open",
     .typeField = "demonCaveType",
     .scoreId = Grow::Demon_Integral,
     .tooFewText = "您的妖王积分不足！",
     .names = {"珊瑚宝藏", "珍珠宝藏", "妖王宝藏"},
     .pictures = {"kelpora/res/zones/demon/coral.png", "kelpora/res/zones/demon/pearl.png",
                  "kelpora/res/zones/demon/king.png"}});

}  // namespace
