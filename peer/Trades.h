// Purchases for gold and diamonds in the lobby, and the functions with which all handlers take
// payments and give items. Prices come from the game's tables or from the answer files.
//
// Other transactions: purchases for money are in Shop.h, the exchange mall is in Mall.h, crafting
// in Workshop.h, mails and task rewards are in Rewards.h.
#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include "engine/core/Value.h"
#include "peer/Inventory.h"

class GameServer;

void addTrades(GameServer& game);

// Adds handlers by the names of their requests, each wrapped by GameServer::withAccounting.
using HandlerFunction = Value (*)(GameServer& game, const Value& request, Value replies);
void addHandlers(GameServer& game,
                 std::initializer_list<std::pair<const char*, HandlerFunction>> handlers);

Value shopGoods(const Value& shopId);  // the row in the shop's table, or null

std::string itemText(const Value& id, const Value& count);  // "100001,5000"

// Adds items such as "100001,5000;100010,10" to a player's inventory. Also lists them in the
// message to the player, if there is one. Returns the new counts.
Value give(Inventory& inventory, const std::string& items, Value* message = nullptr);
// The same for the items of a record, multiplied by `times`.
void giveItems(Inventory& inventory, const Value& record, Value& message, int64_t times = 1);

// Subtracts `count` from an item ("GOLD" or "1001630") or from a fact. Check first that the player
// has enough.
void spend(GameServer& game, const std::string& itemOrFact, int64_t count);

// The replies in the request's file, with the player's current counts and the prizes in `won`.
Value repliesWithPrizes(const GameServer& game, const std::string& request, const Value& won);
Value refused(const Value& replies, int result);  // a reply with only this error code

// Takes the price from the player. Returns false and takes nothing if the player can't pay.
bool pay(GameServer& game, const Value& currency, int64_t price);

// Takes the price and gives the goods. If the player can't pay, puts the refusal into the reply and
// returns false.
bool trade(GameServer& game, const Value& currency, int64_t price, const std::string& goods,
           Value& replies, const Value& refusal = {{"result", false}, {"msg", "购买货币不足"}});

void countUp(Value& facts, const char* fact, const Value& id);  // adds 1 to "$fact.7"
