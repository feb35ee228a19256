// Handlers for activities with small games whose progress is saved: monsters, star plates,
// fireworks, duels and gold pools. Also for the lobby's tasks and the leaderboards.
#pragma once

class GameServer;

void addActivityHandlers(GameServer& game);
