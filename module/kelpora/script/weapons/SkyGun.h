// The sky gun: one shell to a point of the sea, which swallows the fish that the server names.
#pragma once

#include "module/kelpora/script/room/Room.h"

// Won, as a play about a giant kun ends: it flies from there to the gun. `won` is what the server
// said: {starrySkyId, residueTime}. Without time left there is none.
void winSkyGun(Room& room, SeatRecord& seat, const Value& won);
