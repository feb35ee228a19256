// The lottery for gold fish: how many the player has caught for it, the credits for them, and the
// grade that he can draw from. The jackpot with a prize pool is a different one: PopupJackpot.cpp.
#pragma once

#include <cstdint>

#include "engine/core/Value.h"
#include "module/public/script/utils/Purse.h"

namespace jackpot {

constexpr int64_t kNeededFish = 5, kMaxCredits = 2'000'000;

int64_t fish();
int64_t credits();
void set(int64_t fish, int64_t credits);

// A list of {id, fish, credits, sheet, name}, see fish_fishLottery_config.json.
const Value& grades();
int reachedGrade();  // the id of the grade that the player can draw from; 0 for none

// True if the player has a low level and has never drawn. Then a guide explains the lottery.
bool isNewcomer();

}  // namespace jackpot
