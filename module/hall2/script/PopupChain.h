// The offers that come up by themselves in the lobby, one after the other: the next one opens when
// the player has closed the one before.
#pragma once

#include <string_view>

void showPopups();  // the lobby's screen is there

// The opener of what comes after that one; after "" the first, which is more than the gift of the
// hour only once after a login. "" when nothing follows.
std::string_view popupAfter(std::string_view closed);
