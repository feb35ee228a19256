// What one player throws at another flies over the screen, and is heard where it lands. No screen
// knows yet where players sit; one that does calls this for each line of the chat that has a row in
// the table "expression".
#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Value.h"

void showThrown(Vec2 from, Vec2 to, const Value& line);
