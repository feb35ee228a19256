// The program's own tables, which the stand-ins go by as well.
#pragma once

#include <string>

#include "engine/core/Value.h"

Value lobbyTable(const std::string& name);  // the rows of "GameVip"
Value lobbyRow(const std::string& table, const char* key, const Value& id);  // null: it has none
Value roomTable(const std::string& name);                                    // "fish-types"
Value roomRow(const std::string& table, const char* key, const Value& id);
