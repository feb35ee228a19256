// What players are given: with a mail, for a task, a code or a member's level.
#pragma once

#include <string>

#include "engine/core/Value.h"

class GameServer;

void addRewards(GameServer& game);

// With "100001,5000;100010,10" for who asks. Answers the NEW_MAIL_INFO_ACKC that tells him.
Value newMail(GameServer& game, const char* title, const std::string& reward);
bool hasMail(const GameServer& game);  // one that he has yet to look at, or to take something from
