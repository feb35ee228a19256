// Handlers for rewards: from mails, tasks, gift codes, sign-ins and VIP levels.
#pragma once

#include <string>

#include "engine/core/Value.h"

class GameServer;

void addRewardHandlers(GameServer& game);

// Adds a mail for the current player, with a reward such as "100001,5000;100010,10". Returns the
// record for the NEW_MAIL_INFO_ACKC that reports it.
Value addMail(GameServer& game, const char* title, const std::string& reward);
bool hasSeaTaskReward(const GameServer& game);  // whether he has completed a task of the voyage
// Adds messages to the replies if the player has just completed such a task, or if a period of the
// timed gift has begun or ended. The game then updates its red dots.
void announceRewards(GameServer& game, Value& replies);
bool hasNewMail(const GameServer& game);  // whether he has an unread mail or an unclaimed reward
