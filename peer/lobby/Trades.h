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
#include "peer/server/Inventory.h"

class GameServer;

void addTradeHandlers(GameServer& game);

// Adds handlers by the names of their requests, each wrapped by GameServer::withInventoryUpdate.
using HandlerFunction = Value (*)(GameServer& game, const Value& request, Value repliesFromFile);
void addHandlers(GameServer& game,
                 std::initializer_list<std::pair<const char*, HandlerFunction>> handlers);

std::string idAndCountText(const Value& id, const Value& count);  // "100001,5000"

// Adds items such as "100001,5000;100010,10" to a player's inventory. Also lists them in the
// message to the player, if there is one. Returns the new counts.
Value give(Inventory& inventory, const std::string& itemsText, Value* message = nullptr);
// The same for the items of a record, multiplied by `times`.
void giveItemsOfRecord(Inventory& inventory, const Value& record, Value& message,
                       int64_t times = 1);

// Subtracts an amount from an item ("GOLD" or "1001630"), or from a fact that counts something.
// Check first that the player has enough.
void subtractAmount(GameServer& game, const std::string& itemOrCounter, int64_t amount);

// The replies in the request's file, with the player's current counts and these prizes.
Value repliesWithPrizes(const GameServer& game, const std::string& request, const Value& prizes);
Value refusalReply(const Value& replies, int refusalCode);  // a reply with only this error code

// Takes the price from the player. Returns false and takes nothing if the player can't pay.
bool tryPay(GameServer& game, const Value& currency, int64_t price);

// Takes the price and gives the goods. If the player can't pay, puts the refusal into the reply and
// returns false.
bool tryTrade(GameServer& game, const Value& currency, int64_t price, const std::string& itemsText,
              Value& replies,
              const Value& refusalFields = {{"result", false}, {"msg", "购买货币不足"}});

// Adds to a counter in the player's facts (see GameServer.h): "bought" and 401 stand for
// "$bought.401".
void countUp(Value& playerFacts, const char* counterName, const Value& id, int64_t amount = 1);
