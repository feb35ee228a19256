// The lottery of gold fish as far as the room knows of it: how many were caught for it, what they
// have brought, and what may be drawn for that.
#pragma once

#include <cstdint>

#include "engine/core/Value.h"
#include "module/public/script/utils/Purse.h"

namespace jackpot {

constexpr int64_t kFish = 5, kMostCredits = 2'000'000;

int64_t fish();
int64_t credits();
void set(int64_t fish, int64_t credits);

// {id, fish, credits, sheet, name} each, by their number.
const Value& grades();
int reached();  // the one that is drawn from

// Has not come far, and never drew: he is led through it.
bool isNewcomer();

}  // namespace jackpot
