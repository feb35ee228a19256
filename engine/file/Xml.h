// What a short XML text says in the attributes of its first element.
#pragma once

#include <string_view>

#include "engine/core/Value.h"

// A record of texts; null when the text holds no element.
Value xmlAttributes(std::string_view text);
