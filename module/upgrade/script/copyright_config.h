// The publication notice that each edition of the program shows at its start.
#pragma once

#include <string_view>

#include "engine/core/Value.h"

// Two lines, by the channel or else by the title; null when this edition has none.
Value copyrightNotice(std::string_view channel, std::string_view title);
