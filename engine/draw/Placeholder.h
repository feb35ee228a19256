// Vector art for a picture that is not there: a quiet plate in the colours of the sea, made for the
// size it is shown at. What it looks like follows from the name, so that a screen made only of
// stand-ins reads like a screen: buttons, backgrounds, icons, lettering, glows.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Geometry.h"

Size placeholderSize(std::string_view name);  // when nobody knows better
std::string placeholderSvg(std::string_view name, Size size);
