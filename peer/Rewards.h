// Handlers for rewards: from mails, tasks, gift codes, sign-ins and VIP levels.
#pragma once

#include <string>

#include "engine/core/Value.h"

class GameServer;

void addRewards(GameServer& game);

// Adds a mail for the current player, with a reward such as "100001,5000;100010,10". Returns the
// record for the NEW_MAIL_INFO_ACKC that reports it.
Value newMail(GameServer& game, const char* title, const std::string& reward);
bool hasMail(const GameServer& game);  // whether he has an unread mail or an unclaimed reward
