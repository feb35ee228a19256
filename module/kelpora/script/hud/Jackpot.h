// The lottery for gold fish: how many the player has caught for it, the points for them, and the
// grade that he can draw from. The jackpot with a prize pool is a different one: PopupJackpot.cpp.
#pragma once

#include <cstdint>

#include "engine/core/Value.h"
#include "module/public/script/utils/Purse.h"

namespace jackpot {

constexpr int64_t kNeededFishCount = 5, kMaxLotteryPoints = 2'000'000;

int64_t caughtFishCount();
int64_t lotteryPoints();
void setFishCountAndPoints(int64_t caughtCount, int64_t points);

// A list of {id, fish, credits, sheet, name}, see fish_fishLottery_config.json.
const Value& grades();
int reachedGradeId();  // the id of the grade that the player can draw from; 0 for none

// True if the player has a low level and has never drawn. Then a guide explains the lottery.
bool needsGuide();

}  // namespace jackpot
