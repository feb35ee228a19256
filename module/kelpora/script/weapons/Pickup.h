// A weapon or an egg that somebody has won flies to where he will have it.
#pragma once

#include <functional>

#include "module/kelpora/script/catches/Catch.h"

// The call comes when it has arrived, unless he has left by then: so long after the catch, when it
// waits for the fish to die.
constexpr double kAfterFish = 0.8, kPickedUp = kAfterFish + 0.7;  // s
void flyToHand(Room& room, const SeatRecord& winner, Ref<Node> thing, Vec2 from, Vec2 to,
               double waits, std::function<void(SeatRecord& winner)> arrived);
