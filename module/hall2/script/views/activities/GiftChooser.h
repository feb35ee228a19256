// Asks the player to confirm which extra item he wants in his pack, since he can choose only once.
// If the page closes meanwhile, `confirmed` isn't called.
#pragma once

#include <functional>
#include <string_view>

#include "engine/core/Value.h"

void askForGift(const Object& page, std::string_view opener, const Value& extra,
                std::function<void()> confirmed);
