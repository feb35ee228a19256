// Asks whether the extra that the player has tapped is to be in his pack: he chooses only once. The
// page may have gone meanwhile, and "sure" with it.
#pragma once

#include <functional>
#include <string_view>

#include "engine/core/Value.h"

void askForGift(const Object& page, std::string_view opener, const Value& extra,
                std::function<void()> sure);
