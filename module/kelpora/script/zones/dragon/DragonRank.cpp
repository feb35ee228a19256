// The daily ranking of the dragon's score.
#include "module/kelpora/script/zones/ZoneRank.h"

namespace {

const bool isRankPageAdded =
    addZoneRank("ColorExchange", {4, "积分排行", nullptr, "dragonscore", 304},
                {.request = "fish_dragon_score_rank_info",
                 .ownScoreField = "dayDragonScore",
                 .scoreField = "score",
                 .placeCount = 15,
                 .amountStyle = kNoDecimalsAmountStyle,
                 .shopPopup = "popupDragonIntegralGift",
                 .rulesKey = "DragonRankRule"});

}  // namespace
