#include "module/game/others/VQDimens.h"

#include <algorithm>
#include <utility>

#include "engine/scene/Director.h"

namespace {

std::string resolutionOf(Size design) {
  const auto [low, high] = std::minmax(design.width, design.height);
  for (const auto& [size, name] :
       {std::pair{Size{854, 480}, "480"}, std::pair{Size{1280, 720}, "720"},
        std::pair{Size{1920, 1080}, "1080"}})
    if (size == Size{high, low}) return name;
  return "user";
}

// Swaps width and height of the design, if only one of design and screen is in portrait.
Size turnedTo(Size screen, Size design) {
  const bool isAlike = (screen.width > screen.height) == (design.width > design.height);
  return isAlike ? design : Size{design.height, design.width};
}

Size scaleOf(Size screen, Size design) {
  const Size turned = turnedTo(screen, design);
  return {screen.width / turned.width, screen.height / turned.height};
}

}  // namespace

VQDimens::VQDimens(Size design, std::string resolution)
    : resolution(resolution.empty() ? resolutionOf(design) : std::move(resolution)) {
  const Size screen = director().getDesignSize();
  scale_ = scaleOf(screen, design);
  scaleHD_ = scaleOf(screen, {1280, 720});
  const auto [width, height] = turnedTo(screen, design) * scale_.width;
  const auto covered = [](float side, float whole) {  // avoids a thin gap at the edge of the screen
    return side > whole - 2 ? whole : side;
  };
  const Size match{covered(width, screen.width), covered(height, screen.height)};
  match_ = {(screen.width - match.width) / 2, (screen.height - match.height) / 2, match.width,
            match.height};
}

float VQDimens::getDimensHD(float units) const {
  return units * std::min(scaleHD_.width, scaleHD_.height);
}
