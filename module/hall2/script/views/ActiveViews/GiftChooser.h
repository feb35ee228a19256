// Asks whether the extra that the player has tapped is to be in his pack: he chooses only once.
#pragma once

#include <functional>
#include <string_view>

#include "engine/core/Value.h"

void askForGift(std::string_view opener, const Value& extra, std::function<void()> sure);
