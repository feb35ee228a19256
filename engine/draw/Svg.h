// Rasterizes vector images (SVG).
#pragma once

#include <string>

#include "engine/draw/Texture.h"

// Adapts a text to the SVG library, which takes fractions in gradients (y2="1") for points, and
// only reads percentages correctly.
std::string svgForRasterizer(std::string svg);

// 'resolution' is the number of pixels per point of the size. Any thread may call this. If the text
// is invalid, the result is transparent.
Pixels rasterizeSvg(const std::string& svg, Size size, float resolution);

// The same for several threads that share a large image. Each one rasterizes some columns, from a
// text that contains only these.
Pixels emptyPixelsForSvg(Size size, float resolution);
std::string svgCroppedToColumns(const std::string& svg, const SDL_Surface& pixels, int firstColumn,
                                int columnCount);
void rasterizeSvgColumns(const std::string& svg, SDL_Surface& pixels, int firstColumn,
                         int columnCount);
