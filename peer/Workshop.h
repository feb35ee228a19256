// What players put together, take apart and make stronger: warheads, wings, cannons, bags.
#pragma once

#include "engine/core/Value.h"
#include "peer/Inventory.h"

class GameServer;

void addWorkshop(GameServer& game);

// The next level of a cannon, or all up to the one that is asked for, with what they bring.
Value unlockCannon(Inventory& purse, const Value& request, int64_t most = INT64_MAX);
