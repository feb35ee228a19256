// Shows how one player throws an item at another: it flies over the screen, with a sound when it
// lands. No screen uses this yet. A screen that shows several players can call it for each chat
// message that has a row in the table "expression".
#pragma once

#include "engine/core/Geometry.h"
#include "engine/core/Value.h"

void showThrownItem(Vec2 from, Vec2 to, const Value& message);
