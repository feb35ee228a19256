// Converts JSON texts to a Value and back.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Value.h"

// Returns null if the text isn't JSON, and logs an error with the name, line and column.
Value parseJson(std::string_view text, const std::string& sourceName);
std::string toJson(const Value& value);
