// The sky gun, a special weapon. It fires one shell at a point of the sea. There the shell swallows
// the fish that the server names.
#pragma once

#include "module/kelpora/script/room/Room.h"

// Gives a sky gun to the seat at the end of the bonus game about a giant kun. The gun flies from
// there to the seat. `prize` is the server's record, {starrySkyId, residueTime}. If no time is
// left, nothing happens.
void winSkyGun(Room& room, SeatRecord& seat, const Value& prize);
