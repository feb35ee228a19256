// Reads short XML texts.
#pragma once

#include <string_view>

#include "engine/core/Value.h"

// The attributes of the first element, as a record of texts. Null if there is no element.
Value xmlAttributes(std::string_view text);

// All elements without child elements, in their order, each as {name, text}.
Value xmlLeaves(std::string_view text);
