// Handles messages about fish: new fish, freezes, stuns and tides.
#pragma once

#include "module/kelpora/script/room/Room.h"

void addWorldBoss(Room& room, const Value& message);  // to the field
