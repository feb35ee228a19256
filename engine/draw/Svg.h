// Vector art on its way to pixels.
#pragma once

#include <string>

#include "engine/draw/Texture.h"

// As the painter understands it: it takes the fractions of a gradient (y2="1") for points, and
// reads only percentages right.
std::string readableSvg(std::string svg);

// Fineness: pixels for each point of the size. Any thread may paint. What cannot be read is clear.
Pixels paintSvg(const std::string& svg, Size size, float fineness);

// The same for threads that share a large one: each paints some columns, from a text that shows
// only them.
Pixels pixelsForSvg(Size size, float fineness);
std::string svgColumns(const std::string& svg, const SDL_Surface& pixels, int first, int count);
void paintSvgColumns(const std::string& columns, SDL_Surface& pixels, int first, int count);
