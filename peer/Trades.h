// What players get without money: bought for gold or diamonds, or won for a price. It costs what
// the table or the answer says, and who has too little is refused. Shop, Mall, Workshop and Rewards
// have the rest of what changes a purse in the lobby.
#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include "engine/core/Value.h"
#include "peer/Counts.h"

class GameServer;

void addTrades(GameServer& game);

// Rules by their requests, each with GameServer::counting.
using Trade = Value (*)(GameServer& game, const Value& request, Value replies);
void addCounted(GameServer& game, std::initializer_list<std::pair<const char*, Trade>> trades);

Value shopGoods(const Value& shopId);  // a row of the shop's table; null when it has none

std::string itemText(const Value& id, const Value& count);  // "100001,5000"

// Puts "100001,5000;100010,10" into a purse, and what it was into the message that tells of it, if
// there is one. Answers the new counts.
Value give(Counts& purse, const std::string& items, Value* message = nullptr);
// The same for the items of a record, each so many times.
void giveItems(Counts& purse, const Value& record, Value& message, int64_t times = 1);

// Takes so many of "GOLD", "1001630" or a fact.
void spend(GameServer& game, const std::string& what, int64_t count);

// The answer again, with what he has by now and what he has won.
Value answerWith(const GameServer& game, const std::string& request, const Value& won);
Value refused(const Value& replies, int result);  // or the same with nothing but a refusal

// Whether he has so much of it; then it is taken.
bool pay(GameServer& game, const Value& currency, int64_t price);

// Takes what the player pays with and gives the goods, or puts the refusal into the reply.
bool trade(GameServer& game, const Value& currency, int64_t price, const std::string& goods,
           Value& replies, const Value& refusal = {{"result", false}, {"msg", "购买货币不足"}});

void countUp(Value& facts, const char* fact, const Value& id);  // "$fact.7" is one more
