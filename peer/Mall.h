// Where players exchange what they have collected: coupons for goods, conches for warheads.
#pragma once

class GameServer;

void addMall(GameServer& game);
