// Key handling for a message box that isn't a ViewBase: the back key presses one of its buttons,
// and Enter the other one, if the button is visible.
#pragma once

#include "engine/ui/Control.h"

void listenForKeys(Node& box, Control& backKeyButton, Control& enterKeyButton);
