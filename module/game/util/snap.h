// The screen as a picture in the player's photo album.
#pragma once

#include <string>
#include <string_view>

// Its path, before it is written; "" where there is no album or the player keeps it closed.
std::string snapImage(std::string_view prefix);
