// Reads the tables of the program. The test servers use the same ones.
#pragma once

#include <string>

#include "engine/core/Value.h"

Value lobbyTable(const std::string& name);  // all rows, for example of "GameVip"
Value lobbyRow(const std::string& table, const char* key, const Value& id);  // null if not found
Value shopGoods(const Value& shopId);      // a row of "GameShop"; null if not found
Value roomTable(const std::string& name);  // the same for the fishing game, for example "cannons"
Value roomRow(const std::string& table, const char* key, const Value& id);
