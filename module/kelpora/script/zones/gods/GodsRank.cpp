// The daily ranking of the gods' score.
#include "module/kelpora/script/zones/ZoneRank.h"

namespace {

// Hands the ranking's settings to addZoneRank while static objects are initialized. The fields it
// leaves out, such as scoreField and placeCount, keep the defaults of their type.
const bool isRankPageAdded = addZoneRank("popupYaoChiShenDi", {3, "玉旨排行"},
                                         {.request = "fish_god_score_rank_info",
                                          .ownScoreField = "dayGodScore",
                                          .reloadMinutes = 10,
                                          .showsUnnamedAsVacant = true,
                                          .shopPopup = "popupYaoChiShenDiGift",
                                          .rulesKey = "GodsRankRule"});

}  // namespace
