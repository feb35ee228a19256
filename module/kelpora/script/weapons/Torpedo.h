// Torpedoes. As items they are also called warheads. The player aims one at a gold fish. It flies
// off the screen and then dives on the fish. This also handles the items that explode immediately
// in the middle of the room, because the server reports them with the same messages.
#pragma once

#include "module/kelpora/script/room/Room.h"

void aimTorpedo(Room& room, int itemId);  // the next touch on a gold fish sends it
