// A won weapon or egg flies to the place where its owner will use it.
#pragma once

#include <functional>

#include "module/kelpora/script/catches/Catch.h"

// `waits` are the seconds before the flight, for example kAfterFish until the fish has died.
// `arrived` is called at the end of the flight, unless the player has left. That is kPickedUp after
// the catch.
constexpr double kAfterFish = 0.8, kPickedUp = kAfterFish + 0.7;  // s
void flyToHand(Room& room, const SeatRecord& winner, Ref<Node> thing, Vec2 from, Vec2 to,
               double waits, std::function<void(SeatRecord& winner)> arrived);
