// Handlers for the exchange mall, where players exchange coupons for goods and conches for
// warheads.
#pragma once

class GameServer;

void addMallHandlers(GameServer& game);
