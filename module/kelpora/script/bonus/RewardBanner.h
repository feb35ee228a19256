// What the gods have given, in two rows: those of a game or a wish itself, and what came along.
//   showBanner("popupYaoChiShenDiGet", caught);  // after a god's game
//   showBanner("popupNvWaSecretSeaGet", reply);  // after a wish
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/Value.h"

// One that is still open takes the new items, too.
void showBanner(std::string_view popup, const Value& record);
Value godPrizes(const Value& caught);  // but not what his fish has dropped
Value lampPrizes(const Value& wish);   // but not what each wish has brought
std::string godTitle(int64_t god);     // counted from 1
