// A text in a window of its own, for when the game can't start. The desktop's message boxes have no
// Chinese letters.
#pragma once

#include <string>

// Until the player closes it. The window keeps things in that folder, which goes with it.
void showTrouble(const std::string& title, const std::string& text, const std::string& folder);
