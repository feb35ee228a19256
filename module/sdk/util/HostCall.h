// Calls a method of the host application. The call is written as in the tables of sdk/res, see
// docs/host-calls.md:
//   "vuvevi_login playerId nick vipLevel:int"
// This is the name of the method, and its arguments. `facts` contains the values for them, by
// name.
#pragma once

#include <optional>
#include <string_view>

#include "host/Host.h"

std::optional<Value> callHost(std::string_view callDescription, const Value& facts,
                              const Object* owner = nullptr, const Host::Callback& callback = {});

// Returns the value of one argument in such a call. Null if its value is missing.
Value hostArgument(std::string_view argumentText, const Value& facts);
