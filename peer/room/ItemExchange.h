// Something for something, in a player's purse:
//   Value reply = exchangeItems(room.inventory(seat), {{idOf("Old_Key"), -5}, {idOf("DIAMOND"),
//   3}}); room.sendWithTotals(seat, "ARCHAEOLOGY_SELL_ACKC", reply);
#pragma once

#include <utility>
#include <vector>

#include "peer/room/RoomServer.h"

using Changes = std::vector<std::pair<int, int64_t>>;  // how many more of each; a price is below 0

// Books all of them and answers them as the lists of a reply, addGrowId and addGrowValue. Whoever
// can't pay keeps what he has, and the answer is null.
Value exchangeItems(Inventory& purse, const Changes& changes);

// Things without a price: counted, and as two lists of the news.
using Things = std::initializer_list<std::pair<std::string_view, int64_t>>;
void addItems(Inventory& purse, const Things& things, Value& news, const char* ids = "growId",
              const char* counts = "growCnt");
