// Torpedoes: aimed at a gold fish, they leave the screen over the gun and dive on it. And the items
// that go off in the middle of the room at once, which the server counts among them.
#pragma once

#include "module/kelpora/script/room/Room.h"

void aimTorpedo(Room& room, int item);  // the own one is in hand; a touch on a gold fish sends it
