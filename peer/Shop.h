// What players buy for money.
#pragma once

#include "engine/core/Value.h"

class GameServer;

void addShop(GameServer& game);

// Goods were paid for: puts them into the purse, counts them as "$bought.401", and answers what the
// player is told.
Value sell(GameServer& game, int64_t player, int shopId);
