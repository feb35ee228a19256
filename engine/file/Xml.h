// What short XML texts say.
#pragma once

#include <string_view>

#include "engine/core/Value.h"

// The attributes of the first element as a record of texts; null when there is no element.
Value xmlAttributes(std::string_view text);

// The elements that hold no others, each {name, text}, in their order.
Value xmlLeaves(std::string_view text);
