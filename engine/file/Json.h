// JSON texts from and to Value.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Value.h"

// Null and a logged error with the name, line and column when the text is not JSON.
Value parseJson(std::string_view text, const std::string& name);
std::string toJson(const Value& value);
