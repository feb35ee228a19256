// Handlers for activities: small games whose progress is saved (monsters, star plates, fireworks,
// duels and gold pools), and rewards that an activity lists and the player claims by id. Also for
// the lobby's tasks and the leaderboards.
#pragma once

class GameServer;

void addActivityHandlers(GameServer& game);
