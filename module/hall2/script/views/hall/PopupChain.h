// The offers that open automatically in the lobby, one after the other. The next one opens when the
// player closes the previous one.
#pragma once

#include <string_view>

void showPopups();  // call it when the lobby's screen is open

// Returns the name of the window that opens next, or "" at the end. For "" it returns the first
// one: an offer once after each login, otherwise the timed gift.
std::string_view popupNameAfter(std::string_view closedWindowName);
