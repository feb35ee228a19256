// Adds a step to a walk (a test script): "album" takes pictures of everything that can be opened.
// Look at them after a change that affects many screens. tools/sheets combines them.
#pragma once

#include "engine/walk/Walk.h"

void addAlbumStep(Walk& walk);
