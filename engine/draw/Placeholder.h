// Generates an SVG text to replace a missing picture: a plain box in sea colours, in the displayed
// size. The name decides whether it looks like a button, a background, an icon, a title or a glow.
// So a screen is usable without any pictures.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Geometry.h"

Size defaultPlaceholderSize(std::string_view name);
std::string placeholderSvg(std::string_view name, Size size);
