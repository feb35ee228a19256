// A won weapon or egg flies to the place where its owner will use it.
#pragma once

#include <functional>

#include "module/kelpora/script/catches/Catch.h"

// `delay` is the time before the flight, for example kFishDeathSeconds until the fish has died.
// `onArrived` is called at the end of the flight, unless the player has left. After a
// delay of kFishDeathSeconds, that is kPickupSeconds after the catch.
constexpr double kFishDeathSeconds = 0.8, kPickupSeconds = kFishDeathSeconds + 0.7;
void flyToOwner(Room& room, const SeatRecord& winner, Ref<Node> icon, Vec2 from, Vec2 to,
                double delay, std::function<void(SeatRecord& winner)> onArrived);
