// A hole in the sea that draws fish in: that of the black-hole fish, of a giant kun and of the sky
// gun's shell. The fish are its own from the start, nobody else can hit them, and none is left when
// it closes.
#pragma once

#include <functional>
#include <string_view>

#include "module/kelpora/script/room/Room.h"

// The effect says what it looks like and how long it is open. Fish that are not there any more do
// not matter, and those still to come never come.
Node& openHole(Room& room, std::string_view effect, Vec2 at, const Value& fishIds,
               std::function<void()> closed);
