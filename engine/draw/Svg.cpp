#include "engine/draw/Svg.h"

#include <SDL2/SDL_image.h>

#include <algorithm>
#include <cmath>

#include "engine/core/Text.h"

namespace {

bool isFraction(std::string_view name, std::string_view value) {
  constexpr std::string_view kPlaces[] = {"x1", "y1", "x2", "y2", "cx", "cy", "r", "fx", "fy"};
  return std::ranges::count(kPlaces, name) &&
         value.find_first_not_of("-+.0123456789") == value.npos;
}

// From attributes: x1="0" y2="0.5"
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

Pixels paintSvg(const std::string& svg, Size size, float fineness) {
  auto* source = SDL_RWFromConstMem(svg.data(), int(svg.size()));
  const Pixels painted(IMG_LoadSizedSVG_RW(source, int(std::ceil(size.width * fineness)),
                                           int(std::ceil(size.height * fineness))),
                       SDL_FreeSurface);
  SDL_RWclose(source);
  if (!painted) return makePixels(1, 1);
  return {SDL_ConvertSurfaceFormat(painted.get(), SDL_PIXELFORMAT_ARGB8888, 0), SDL_FreeSurface};
}
