// What players are given: with a mail, for a task, a code or a member's level.
#pragma once

class GameServer;

void addRewards(GameServer& game);
