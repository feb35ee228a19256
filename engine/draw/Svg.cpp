#include "engine/draw/Svg.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/core/Text.h"
#include "engine/file/Xml.h"

namespace {

bool isFraction(std::string_view name, std::string_view value) {
  constexpr std::string_view kPositions[] = {"x1", "y1", "x2", "y2", "cx", "cy", "r", "fx", "fy"};
  return std::ranges::count(kPositions, name) &&
         value.find_first_not_of("-+.0123456789") == value.npos;
}

// Replaces fractions in attributes by percentages: x1="0" y2="0.5"
std::string withPercentages(std::string_view attributes) {
  std::string result;
  size_t openingQuote;
  while ((openingQuote = attributes.find_first_of("\"'")) != attributes.npos) {
    const size_t closingQuote = attributes.find(attributes[openingQuote], openingQuote + 1);
    if (closingQuote == attributes.npos) break;
    const std::string_view beforeQuote = attributes.substr(0, openingQuote);
    const std::string_view name = trim(beforeQuote.substr(0, beforeQuote.find('=')));
    const std::string_view value =
        attributes.substr(openingQuote + 1, closingQuote - openingQuote - 1);
    result += attributes.substr(0, openingQuote + 1);
    result += isFraction(name, value) ? textf("%g%%", toNumber(value) * 100) : std::string(value);
    result += attributes[openingQuote];
    attributes.remove_prefix(closingQuote + 1);
  }
  return result.append(attributes);
}

}  // namespace

std::string readableSvg(std::string svg) {
  constexpr std::string_view kGradient = "Gradient ";  // linear or radial
  for (size_t position = 0; (position = svg.find(kGradient, position)) != svg.npos;) {
    position += kGradient.size();
    const size_t length = std::min(svg.find('>', position), svg.size()) - position;
    const auto gradient = svg.substr(position, length);
    if (gradient.find("userSpaceOnUse") == gradient.npos)
      svg.replace(position, length, withPercentages(gradient));
  }
  return svg;
}

Pixels pixelsForSvg(Size size, float fineness) {
  return makePixels(std::max(1, int(std::ceil(size.width * fineness))),
                    std::max(1, int(std::ceil(size.height * fineness))));
}

// Appends attributes that already exist: of two with the same name, the last one is used.
std::string svgColumns(const std::string& svg, const SDL_Surface& pixels, int first, int count) {
  if (count == pixels.w) return svg;
  const Value root = xmlAttributes(svg);
  const double width = root["width"].toDouble(), height = root["height"].toDouble();
  double x = 0, y = 0, viewWidth = width, viewHeight = height;
  std::sscanf(root["viewBox"].toText().c_str(), "%lf%*[ ,]%lf%*[ ,]%lf%*[ ,]%lf", &x, &y,
              &viewWidth, &viewHeight);
  const double pointsPerPixel = std::max(width / pixels.w, height / pixels.h);
  const double columnWidth = viewWidth / width * pointsPerPixel;
  const size_t end = svg.find('>', svg.find("<svg"));
  return svg.substr(0, end) +
         textf(" width='%.9g' viewBox='%.9g %.9g %.9g %.9g'", pointsPerPixel * count,
               x + columnWidth * first, y, columnWidth * count, viewHeight) +
         svg.substr(end);
}

void rasterizeSvgColumns(const std::string& columns, SDL_Surface& pixels, int first, int count) {
  auto* stream = SDL_RWFromConstMem(columns.data(), int(columns.size()));
  const Pixels rasterized(IMG_LoadSizedSVG_RW(stream, count, pixels.h), SDL_FreeSurface);
  SDL_RWclose(stream);
  if (!rasterized) return;
  SDL_ConvertPixels(std::min(rasterized->w, count), std::min(rasterized->h, pixels.h),
                    rasterized->format->format, rasterized->pixels, rasterized->pitch,
                    pixels.format->format, static_cast<uint32_t*>(pixels.pixels) + first,
                    pixels.pitch);
}

Pixels rasterizeSvg(const std::string& svg, Size size, float fineness) {
  auto pixels = pixelsForSvg(size, fineness);
  rasterizeSvgColumns(svg, *pixels, 0, pixels->w);
  return pixels;
}
