// The games of activities that go on from where the player has left them: monsters, star plates,
// fireworks, duels and pools of gold. And the rewards that a page lists, each for its number.
#pragma once

class GameServer;

void addSmallGames(GameServer& game);
