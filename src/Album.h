// Pictures of all that can be opened, to look at after a change that many share. tools/sheets joins
// them.
#pragma once

#include "engine/walk/Walk.h"

void addAlbum(Walk& walk);
