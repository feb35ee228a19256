// Lottery fish. They pay their own sum, no matter whether they are caught alone or die with a boss.
#pragma once

#include "module/kelpora/script/catches/Catch.h"

void showLotteryWin(const Catch& caught, const Catch::CaughtFish& caughtFish,
                    const Value& lotteryRecord);
void showFlyingLotteryCard(Room& room, Vec2 from);  // to the lottery's counter
