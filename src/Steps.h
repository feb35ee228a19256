// What a walk can do beyond the engine's steps, because it knows this program; docs/walks.md tells.
#pragma once

#include "engine/walk/Walk.h"

void addSteps(Walk& walk, const std::string& server);
