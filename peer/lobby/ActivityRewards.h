// Handlers for rewards that an activity lists and the player claims by id. To add such an activity,
// add a row to kListedRewards in ActivityRewards.cpp.
#pragma once

class GameServer;

void addActivityRewardHandlers(GameServer& game);
