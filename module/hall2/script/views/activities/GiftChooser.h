// Asks the player to confirm which extra item he wants in his pack, since he can choose only once.
// If the page closes meanwhile, `onConfirm` isn't called.
#pragma once

#include <functional>
#include <string_view>

#include "engine/core/Value.h"

void askToConfirmGift(const Object& page, std::string_view windowName, const Value& extraItem,
                      std::function<void()> onConfirm);
