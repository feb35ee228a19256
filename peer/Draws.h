// What players draw for cards, hammers, pearls and the like, one or many at once: it costs as much
// as they ask for, and who has too little is refused.
#pragma once

class GameServer;

void addDraws(GameServer& game);
