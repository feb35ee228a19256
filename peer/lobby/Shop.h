// Handlers for purchases with real money.
#pragma once

#include "engine/core/Value.h"

class GameServer;

void addShopHandlers(GameServer& game);

// Delivers goods that were paid for: adds them to the player's inventory, and counts the purchase
// in the fact "$bought.401". Returns the messages to the player.
Value deliverGoods(GameServer& game, int64_t player, int shopId);
