// What the player won in a room beside his catches: a list tells of it, and when that closes, it
// flies to his gun. All of it is his at once; the purse shows its gold as the list goes.
#pragma once

#include <functional>

#include "engine/core/Value.h"

class Room;

void award(Room& room, const Value& items, std::function<void()> then = {});
// The same without the list.
void drop(Room& room, const Value& items);
