// What a boss of the NvWa zone has left turns up on a wheel of three rings: which spirit bead, how
// many times, and the holy beads in the middle.
#pragma once

#include "module/kelpora/script/catches/Catch.h"

void turnBeadWheel(Catch& caught);
