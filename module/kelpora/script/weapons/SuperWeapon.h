// The super weapon: a beam that its player steers over the sea until it bursts into rockets.
#pragma once

#include "module/kelpora/script/room/Room.h"

void chooseSuperWeapon(Room& room, int item);  // the own one is in hand; a touch fires it
