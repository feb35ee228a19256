// The bonus game after a boss of the NvWa zone was caught: a wheel with three rings. They show the
// kind of spirit bead that the player wins, its multiplier, and in the middle the number of holy
// beads.
#pragma once

#include "module/kelpora/script/catches/Catch.h"

void startBeadWheel(Catch& caught);
