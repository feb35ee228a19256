// Offers of activities that take eggs, gems and the like for something else, and flower signs for
// gold: as often as a player asks for them, may take them and can pay.
#pragma once

class GameServer;

void addSwaps(GameServer& game);
