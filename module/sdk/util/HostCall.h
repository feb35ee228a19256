// One call into the host, written as in the tables of sdk/res (docs/host-calls.md):
//   "vuvevi_login playerId nick vipLevel:int"
#pragma once

#include <optional>
#include <string_view>

#include "host/Host.h"

std::optional<Value> callHost(std::string_view line, const Value& facts,
                              const Object* owner = nullptr, const Host::Callback& callback = {});

// What one word of such a line stands for; null when the fact is missing.
Value hostArgument(std::string_view word, const Value& facts);
