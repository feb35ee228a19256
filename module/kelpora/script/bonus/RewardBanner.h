// A banner with won items in two rows. The upper row shows the prizes of a god's game or of a wish
// itself, the lower one additional items.
//   showRewardBanner("popupYaoChiShenDiGet", message);  // after a god's game
//   showRewardBanner("popupNvWaSecretSeaGet", reply);  // after a wish
// If the banner is still open, the new items are added to it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Value.h"

void showRewardBanner(std::string_view popupKey, const Value& message);
Value godPrizes(const Value& message);  // without the items that the fish has dropped
Value lampPrizes(const Value& wish);  // for the lamps that it lights; without the wish's own items
std::string godTitle(int64_t godId);  // `godId` is 1 for the first
