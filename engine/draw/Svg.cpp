/*
 * Turns SVG texts into pixels, as a whole or in strips of columns. Gradients are rewritten first
 * as text, since the rasterizer reads their fractions wrongly. For strips, a text is cropped by
 * changing its width and view box, and its pixels go to the same columns of a shared surface.
 * Strips that don't overlap write to separate memory, so threads need no lock for them.
 */
#include "engine/draw/Svg.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/core/Text.h"
#include "engine/file/Xml.h"

namespace {

bool isFraction(std::string_view name, std::string_view value) {
  constexpr std::string_view kPositionAttributes[] = {"x1", "y1", "x2", "y2", "cx",
                                                      "cy", "r",  "fx", "fy"};
  // Only plain numbers count. A value such as "50%" contains another character and stays as it is.
  return std::ranges::count(kPositionAttributes, name) &&
         value.find_first_not_of("-+.0123456789") == value.npos;
}

// Replaces fractions in attributes by percentages: x1="0" y2="0.5"
std::string withPercentages(std::string_view attributes) {
  std::string result;
  size_t openingQuote;
  while ((openingQuote = attributes.find_first_of("\"'")) != attributes.npos) {
    const size_t closingQuote = attributes.find(attributes[openingQuote], openingQuote + 1);
    // Without a closing quote, the rest is appended unchanged after the loop.
    if (closingQuote == attributes.npos) break;
    const std::string_view beforeQuote = attributes.substr(0, openingQuote);
    // The text since the last value is something like ' y2=', which leaves 'y2'.
    const std::string_view name = trim(beforeQuote.substr(0, beforeQuote.find('=')));
    const std::string_view value =
        attributes.substr(openingQuote + 1, closingQuote - openingQuote - 1);
    result += attributes.substr(0, openingQuote + 1);
    // y2="0.5" becomes y2="50%".
    result += isFraction(name, value) ? textf("%g%%", toNumber(value) * 100) : std::string(value);
    result += attributes[openingQuote];
    attributes.remove_prefix(closingQuote + 1);
  }
  return result.append(attributes);
}

}  // namespace

std::string svgForRasterizer(std::string svg) {
  constexpr std::string_view kGradient = "Gradient ";  // linear or radial
  for (size_t position = 0; (position = svg.find(kGradient, position)) != svg.npos;) {
    position += kGradient.size();
    // Ends at the tag's '>', or at the end of the text if there is none.
    const size_t length = std::min(svg.find('>', position), svg.size()) - position;
    const auto gradientAttributes = svg.substr(position, length);
    // With userSpaceOnUse, the numbers are coordinates of the drawing and not fractions, so they
    // must stay.
    if (gradientAttributes.find("userSpaceOnUse") == gradientAttributes.npos)
      svg.replace(position, length, withPercentages(gradientAttributes));
  }
  return svg;
}

// Rounds up, so that no part of the image is cut off: 10.2 points at resolution 2 need 21 pixels.
// Even an empty size gets one pixel.
Pixels emptyPixelsForSvg(Size size, float resolution) {
  return makePixels(std::max(1, int(std::ceil(size.width * resolution))),
                    std::max(1, int(std::ceil(size.height * resolution))));
}

// Appends attributes that already exist: of two with the same name, the last one is used.
std::string svgCroppedToColumns(const std::string& svg, const SDL_Surface& pixels, int firstColumn,
                                int columnCount) {
  if (columnCount == pixels.w) return svg;
  const Value root = xmlAttributes(svg);
  const double width = root["width"].toDouble(), height = root["height"].toDouble();
  // These defaults remain if there is no view box to read.
  double viewX = 0, viewY = 0, viewWidth = width, viewHeight = height;
  std::sscanf(root["viewBox"].toText().c_str(), "%lf%*[ ,]%lf%*[ ,]%lf%*[ ,]%lf", &viewX, &viewY,
              &viewWidth, &viewHeight);
  // The larger ratio is the scale at which the whole image fits. The two can differ slightly
  // because the pixel counts are rounded up.
  const double pointsPerPixel = std::max(width / pixels.w, height / pixels.h);
  const double viewColumnWidth = viewWidth / width * pointsPerPixel;
  const size_t tagEnd = svg.find('>', svg.find("<svg"));
  // For 100 x 50 points on 200 x 100 pixels without a view box, columns 50 to 99 get width 25 and
  // the view box 25 0 25 50.
  return svg.substr(0, tagEnd) +
         textf(" width='%.9g' viewBox='%.9g %.9g %.9g %.9g'", pointsPerPixel * columnCount,
               viewX + viewColumnWidth * firstColumn, viewY, viewColumnWidth * columnCount,
               viewHeight) +
         svg.substr(tagEnd);
}

void rasterizeSvgColumns(const std::string& svg, SDL_Surface& pixels, int firstColumn,
                         int columnCount) {
  // The stream reads the string in place, so the text must outlive it. The loader doesn't close
  // the stream.
  auto* stream = SDL_RWFromConstMem(svg.data(), int(svg.size()));
  const Pixels rasterized(IMG_LoadSizedSVG_RW(stream, columnCount, pixels.h), SDL_FreeSurface);
  SDL_RWclose(stream);
  // The columns keep their content, which is transparent in new pixels.
  if (!rasterized) return;
  // The rasterizer keeps the proportions, so its result can be smaller than requested. Only the
  // area that both surfaces have is copied.
  SDL_ConvertPixels(std::min(rasterized->w, columnCount), std::min(rasterized->h, pixels.h),
                    rasterized->format->format, rasterized->pixels, rasterized->pitch,
                    pixels.format->format, static_cast<uint32_t*>(pixels.pixels) + firstColumn,
                    pixels.pitch);
}

Pixels rasterizeSvg(const std::string& svg, Size size, float resolution) {
  auto pixels = emptyPixelsForSvg(size, resolution);
  rasterizeSvgColumns(svg, *pixels, 0, pixels->w);
  return pixels;
}
