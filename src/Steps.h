// Adds the steps that only this program offers to a walk. docs/walks.md describes them.
#pragma once

#include "engine/walk/Walk.h"

void addSteps(Walk& walk, const std::string& serverAddress);
