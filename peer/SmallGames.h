// The games of activities that go on from where the player has left them: monsters, star plates and
// fireworks.
#pragma once

class GameServer;

void addSmallGames(GameServer& game);
