// The super weapon, a special weapon: the player steers a beam over the sea until it bursts into
// rockets.
#pragma once

#include "module/kelpora/script/room/Room.h"

void aimSuperWeapon(Room& room, int itemId);  // the next touch on the sea fires it
