// The keys of a box that is no view: the back key presses one of its buttons, and Enter another,
// while they can be seen.
#pragma once

#include "engine/ui/Control.h"

void listenForKeys(Node& box, Control& back, Control& enter);
