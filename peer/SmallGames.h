// Handlers for the small games of activities, whose progress is saved: monsters, star plates,
// fireworks, duels and gold pools. Also for rewards that an activity lists and the player claims by
// number.
#pragma once

class GameServer;

void addSmallGames(GameServer& game);
