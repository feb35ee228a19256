#include "module/game/others/VQDimens.h"

#include <algorithm>
#include <utility>

#include "engine/scene/Director.h"

namespace {

std::string resolutionOf(Size design) {
  const auto [shorter, longer] = std::minmax(design.width, design.height);
  for (const auto& [size, name] :
       {std::pair{Size{854, 480}, "480"}, std::pair{Size{1280, 720}, "720"},
        std::pair{Size{1920, 1080}, "1080"}})
    if (size == Size{longer, shorter}) return name;
  return "user";
}

// Swaps width and height of the design, if only one of design and screen is in portrait.
Size rotatedTo(Size screen, Size design) {
  const bool hasSameOrientation = (screen.width > screen.height) == (design.width > design.height);
  return hasSameOrientation ? design : Size{design.height, design.width};
}

Size scaleOf(Size screen, Size design) {
  const Size rotated = rotatedTo(screen, design);
  return {screen.width / rotated.width, screen.height / rotated.height};
}

}  // namespace

VQDimens::VQDimens(Size design, std::string resolution)
    : resolution(resolution.empty() ? resolutionOf(design) : std::move(resolution)) {
  const Size screen = director().getDesignSize();
  scale_ = scaleOf(screen, design);
  scaleHD_ = scaleOf(screen, {1280, 720});
  const auto [width, height] = rotatedTo(screen, design) * scale_.width;
  // Avoids a thin gap at the edge of the screen.
  const auto snapped = [](float length, float screenLength) {
    return length > screenLength - 2 ? screenLength : length;
  };
  const Size covered{snapped(width, screen.width), snapped(height, screen.height)};
  match_ = {(screen.width - covered.width) / 2, (screen.height - covered.height) / 2, covered.width,
            covered.height};
}

float VQDimens::getDimensHD(float units) const {
  return units * std::min(scaleHD_.width, scaleHD_.height);
}
