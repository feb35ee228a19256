// The daily ranking of the great sage's score.
#include "module/kelpora/script/zones/ZoneRank.h"

namespace {

// The ranking has no code of its own: addZoneRank() gets its settings here. Initialising the
// constant adds it to the same popup as the sea fight.
const bool isRankPageAdded =
    addZoneRank("popupDragonPalace", {.order = 3, .title = "积分排行", .feature = "monkeyscore"},
                {.request = "fish_monkey_score_rank_info",
                 .ownScoreField = "dayMonkeyScore",
                 .reloadMinutes = 5,
                 .showsUnnamedAsVacant = true,
                 .shopPopup = "popupMonkeyKingGift",
                 .rulesKey = "MonkeyRankRule"});

}  // namespace
