#include "engine/draw/Svg.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/core/Text.h"
#include "engine/file/Xml.h"

namespace {

bool isFraction(std::string_view name, std::string_view value) {
  constexpr std::string_view kPlaces[] = {"x1", "y1", "x2", "y2", "cx", "cy", "r", "fx", "fy"};
  return std::ranges::count(kPlaces, name) &&
         value.find_first_not_of("-+.0123456789") == value.npos;
}

// Replaces fractions in attributes by percentages: x1="0" y2="0.5"
std::string withPercentages(std::string_view attributes) {
  std::string result;
  size_t open;
  while ((open = attributes.find_first_of("\"'")) != attributes.npos) {
    const size_t close = attributes.find(attributes[open], open + 1);
    if (close == attributes.npos) break;
    const std::string_view before = attributes.substr(0, open);
    const std::string_view name = trim(before.substr(0, before.find('=')));
    const std::string_view value = attributes.substr(open + 1, close - open - 1);
    result += attributes.substr(0, open + 1);
    result += isFraction(name, value) ? textf("%g%%", toNumber(value) * 100) : std::string(value);
    result += attributes[open];
    attributes.remove_prefix(close + 1);
  }
  return result.append(attributes);
}

}  // namespace

std::string readableSvg(std::string svg) {
  constexpr std::string_view kGradient = "Gradient ";  // linear or radial
  for (size_t at = 0; (at = svg.find(kGradient, at)) != svg.npos;) {
    at += kGradient.size();
    const size_t length = std::min(svg.find('>', at), svg.size()) - at;
    const auto gradient = svg.substr(at, length);
    if (gradient.find("userSpaceOnUse") == gradient.npos)
      svg.replace(at, length, withPercentages(gradient));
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
  const Value drawing = xmlAttributes(svg);
  const double width = drawing["width"].toDouble(), height = drawing["height"].toDouble();
  double x = 0, y = 0, across = width, down = height;
  std::sscanf(drawing["viewBox"].toText().c_str(), "%lf%*[ ,]%lf%*[ ,]%lf%*[ ,]%lf", &x, &y,
              &across, &down);
  const double pixel = std::max(width / pixels.w, height / pixels.h);
  const double column = across / width * pixel;
  const size_t end = svg.find('>', svg.find("<svg"));
  return svg.substr(0, end) +
         textf(" width='%.9g' viewBox='%.9g %.9g %.9g %.9g'", pixel * count, x + column * first, y,
               column * count, down) +
         svg.substr(end);
}

void paintSvgColumns(const std::string& columns, SDL_Surface& pixels, int first, int count) {
  auto* source = SDL_RWFromConstMem(columns.data(), int(columns.size()));
  const Pixels painted(IMG_LoadSizedSVG_RW(source, count, pixels.h), SDL_FreeSurface);
  SDL_RWclose(source);
  if (!painted) return;
  SDL_ConvertPixels(std::min(painted->w, count), std::min(painted->h, pixels.h),
                    painted->format->format, painted->pixels, painted->pitch, pixels.format->format,
                    static_cast<uint32_t*>(pixels.pixels) + first, pixels.pitch);
}

Pixels paintSvg(const std::string& svg, Size size, float fineness) {
  auto pixels = pixelsForSvg(size, fineness);
  paintSvgColumns(svg, *pixels, 0, pixels->w);
  return pixels;
}
