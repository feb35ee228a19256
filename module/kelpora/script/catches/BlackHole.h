// A hole in the sea that swallows fish. Black-hole fish, giant kuns and the projectile of the sky
// gun open one. The fish leave the field immediately, so nobody else can hit them. They are removed
// when the hole closes.
#pragma once

#include <functional>
#include <string_view>

#include "module/kelpora/script/room/Room.h"

// `effectName` defines how the hole looks and how long it is open. Fish that have already left are
// ignored. Fish that haven't started yet never appear.
Node& openBlackHole(Room& room, std::string_view effectName, Vec2 position, const Value& fishIds,
                    std::function<void()> onClosed);
