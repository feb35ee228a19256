// Exchanges items in a player's inventory:
//   const Value reply =
//       exchangeItems(room.inventory(seat), {{idOf("Old_Key"), -5}, {idOf("DIAMOND"), 3}});
//   room.sendWithTotals(seat, "ARCHAEOLOGY_SELL_ACKC", reply);
#pragma once

#include <utility>
#include <vector>

#include "peer/room/RoomServer.h"

using ItemChanges =
    std::vector<std::pair<int, int64_t>>;  // item id and change; a price is negative

// Applies all changes, and returns them as the lists addGrowId and addGrowValue of a reply. If the
// player can't pay, nothing changes and the result is null.
Value exchangeItems(Inventory& inventory, const ItemChanges& changes);

// Items without a price. addAndListItems() adds them to the inventory and to two lists of the
// message.
using Items = std::initializer_list<std::pair<std::string_view, int64_t>>;
void addAndListItems(Inventory& inventory, const Items& items, Value& message,
                     const char* idsField = "growId", const char* countsField = "growCnt");
