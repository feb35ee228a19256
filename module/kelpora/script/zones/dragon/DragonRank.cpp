// The daily ranking of the dragon's score.
#include "module/kelpora/script/zones/ZoneRank.h"

namespace {

// Hands the ranking to addZoneRank as plain settings while static objects are initialized: fourth
// in order, with 15 places and amounts shown without decimals.
const bool isRankPageAdded = addZoneRank(
    "ColorExchange", {.order = 4, .title = "积分排行", .feature = "dragonscore", .guideStep = 304},
    {.request = "fish_dragon_score_rank_info",
     .ownScoreField = "dayDragonScore",
     .scoreField = "score",
     .placeCount = 15,
     .amountStyle = kNoDecimalsAmountStyle,
     .shopPopup = "popupDragonIntegralGift",
     .rulesKey = "DragonRankRule"});

}  // namespace
