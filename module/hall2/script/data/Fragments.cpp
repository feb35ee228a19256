#include "module/hall2/script/data/Fragments.h"

#include <map>

#include "module/game/def/Grow.h"

int combinedItemId(int fragmentId) {
  static const std::map<int, int> combinedItemIds{
      {Grow::BRONZE_FRAGMENTS_ID, Grow::TORPEDO_BRONDE_ID},
      {Grow::SILVER_FRAGMENTS_ID, Grow::TORPEDO_SILVER_ID},
      {Grow::GOLD_FRAGMENTS_ID, Grow::TORPEDO_GOLD_ID},
      {Grow::SEAGOD_FRAGMENTS_ID, Grow::TORPEDO_POSEIDON_ID},
      {Grow::GODKING_FRAGMENTS_ID, Grow::TORPEDO_SUPRE},
      {Grow::SEA_STONE_FRAGMENTS, Grow::SEA_EAGLE_STONE},
      {Grow::FEATHER_STONE_DEBRIS_ID, Grow::FEATHER_STONE_ID},
      {Grow::GUN_FRAGMENT_SAKURA_ID, Grow::KELPORA_GROW_YWBF},
      {Grow::WING_FRAGMENT_SEA_KING_ID, Grow::WING_SEA_KING_ID},
      {Grow::GUN_FRAGMENT_YEAR_RED_ID, Grow::KELPORA_GROW_KNH},
      {Grow::GUN_FRAGMENT_FLOW_JADE_ID, Grow::KELPORA_GROW_FLFC},
      {Grow::WING_FRAGMENT_SNOW_ID, Grow::WING_FXNS_ID},
      {Grow::WING_FRAGMENT_DANCE_ID, Grow::WING_CCZW_ID}};
  const auto found = combinedItemIds.find(fragmentId);
  return found == combinedItemIds.end() ? 0 : found->second;
}
