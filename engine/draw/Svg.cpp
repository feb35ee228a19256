#include "engine/draw/Svg.h"

#include <SDL2/SDL_image.h>

#include <cmath>
#include <regex>

#include "engine/core/Text.h"

namespace {

std::string withPercentages(const std::string& gradient) {
  static const std::regex fraction(
      R"((\s(?:x1|y1|x2|y2|cx|cy|r|fx|fy)\s*=\s*["'])([-+.\d]+)(?=["']))");
  std::string result;
  auto from = gradient.begin();
  for (std::sregex_iterator found(gradient.begin(), gradient.end(), fraction), end; found != end;
       ++found) {
    result.append(from, gradient.begin() + found->position());
    result += (*found)[1].str() + textf("%g%%", toNumber((*found)[2].str()) * 100);
    from = gradient.begin() + found->position() + found->length();
  }
  return result.append(from, gradient.end());
}

}  // namespace

std::string readableSvg(std::string svg) {
  constexpr std::string_view kGradient = "Gradient ";  // linear or radial
  for (size_t at = 0; (at = svg.find(kGradient, at)) != svg.npos; ++at) {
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
