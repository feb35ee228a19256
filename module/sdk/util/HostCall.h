// One call into the host as the tables beside this folder write it: the method, then its arguments.
//   "vuvevi_login playerId nick vipLevel:int"
// An argument names a fact and the type that the method takes, text unless it says otherwise, or it
// stands there itself: 1, 'enterGame'. A fact with a "?" may be missing and is empty then; without
// one of the others nothing is called. "callback" says that the method has something to tell later.
// An iOS method gets its arguments by name, "_price=yuan" where the fact is called otherwise.
// What follows " | " is for hosts that lack the method before it.
#pragma once

#include <optional>
#include <string_view>

#include "host/Host.h"

std::optional<Value> callHost(std::string_view line, const Value& facts,
                              const Object* owner = nullptr, const Host::Callback& callback = {});

// What one word of such a line stands for; null when the fact is missing.
Value hostArgument(std::string_view word, const Value& facts);
