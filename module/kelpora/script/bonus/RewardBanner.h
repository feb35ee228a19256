// A banner with won items in two rows. The upper row shows the prizes of a god's game or of a wish
// itself, the lower one additional items.
//   showBanner("popupYaoChiShenDiGet", caught);  // after a god's game
//   showBanner("popupNvWaSecretSeaGet", reply);  // after a wish
// If the banner is still open, the new items are added to it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Value.h"

void showBanner(std::string_view popup, const Value& record);
Value godPrizes(const Value& caught);  // without the items that the fish has dropped
Value lampPrizes(const Value& wish);   // without the items that each wish gives
std::string godTitle(int64_t god);     // `god` is 1 for the first
