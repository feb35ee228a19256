// The publication notice (licence and copyright numbers) on the start-up screen. Each edition of
// the program has its own: see docs/deployment.md.
#pragma once

#include <string_view>

#include "engine/core/Value.h"

// Returns its two lines, found by the channel or otherwise by the title. Null if there is none.
Value copyrightNotice(std::string_view channel, std::string_view appTitle);
