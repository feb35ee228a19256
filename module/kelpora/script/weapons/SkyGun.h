// The sky gun, a special weapon. It fires one projectile at a point of the sea. There it swallows
// the fish that the server names.
#pragma once

#include "module/kelpora/script/room/Room.h"

// Gives a sky gun to the seat at the end of the bonus game about a giant kun, a fish from legends.
// The gun flies from there to the seat. `gunRecord` is the server's record, {starrySkyId,
// residueTime}. If no time is left, nothing happens.
void giveSkyGun(Room& room, SeatRecord& seat, const Value& gunRecord);
