// Handlers for crafting: combining fragments, taking items apart, upgrading wings and cannons, and
// opening bags.
#pragma once

#include "engine/core/Value.h"
#include "peer/server/Inventory.h"

class GameServer;

void addWorkshopHandlers(GameServer& game);

// Unlocks the next cannon level, or all levels up to the requested one. Gives the rewards of these
// levels. `maxLevel` is the highest level that can be unlocked in the room. Returns the reply.
Value unlockCannonLevels(Inventory& inventory, const Value& request, int64_t maxLevel = INT64_MAX);
