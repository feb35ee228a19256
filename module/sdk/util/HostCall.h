// Calls a method of the host application. The call is written as in the tables of sdk/res, see
// docs/host-calls.md:
//   "vuvevi_login playerId nick vipLevel:int"
#pragma once

#include <optional>
#include <string_view>

#include "host/Host.h"

std::optional<Value> callHost(std::string_view line, const Value& facts,
                              const Object* owner = nullptr, const Host::Callback& callback = {});

// Returns the value of one argument in such a line. Null if the fact is missing.
Value hostArgument(std::string_view field, const Value& facts);
