// Handlers for the lotteries of activities: a player draws once or several times, and pays with
// cards, hammers, pearls and the like. If he has too few, the request is refused.
#pragma once

class GameServer;

void addDrawHandlers(GameServer& game);
