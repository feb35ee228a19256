// What players get without money: bought for gold or diamonds, exchanged, put together, taken
// apart. It costs what the table or the answer says, and who has too little is refused.
#pragma once

#include <string>

#include "engine/core/Value.h"
#include "peer/Counts.h"

class GameServer;

void addTrades(GameServer& game);

Value shopGoods(const Value& shopId);  // a row of the shop's table; null when it has none

// Puts "100001,5000;100010,10" into a purse, and what it was into the message that tells of it, if
// there is one. Answers the new counts.
Value give(Counts& purse, const std::string& items, Value* message = nullptr);

// The next level of a cannon, or all up to the one that is asked for, with what they bring.
Value unlockCannon(Counts& purse, const Value& request, int64_t most = INT64_MAX);

void countUp(Value& facts, const char* fact, const Value& id);  // "$fact.7" is one more
