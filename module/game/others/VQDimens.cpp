/*
 * Computes the scales and the covered area once, in the constructor, from the design size and the
 * director's size. The conversions in the header then only multiply. If the screen and the design
 * differ in orientation, the design is turned first.
 */
#include "module/game/others/VQDimens.h"

#include <algorithm>
#include <utility>

#include "engine/scene/Director.h"

namespace {

// The orientation doesn't matter: 480 x 854 gives "480" too. The sizes must match exactly.
std::string resolutionOf(Size design) {
  const auto [shorter, longer] = std::minmax(design.width, design.height);
  for (const auto& [size, name] :
       {std::pair{Size{854, 480}, "480"}, std::pair{Size{1280, 720}, "720"},
        std::pair{Size{1920, 1080}, "1080"}})
    if (size == Size{longer, shorter}) return name;
  return "user";
}

// Swaps width and height of the design, if only one of design and screen is in portrait.
Size withScreenOrientation(Size screen, Size design) {
  // A square counts as portrait here.
  const bool hasSameOrientation = (screen.width > screen.height) == (design.width > design.height);
  return hasSameOrientation ? design : Size{design.height, design.width};
}

Size scaleOf(Size screen, Size design) {
  const Size rotatedDesign = withScreenOrientation(screen, design);
  return {screen.width / rotatedDesign.width, screen.height / rotatedDesign.height};
}

}  // namespace

VQDimens::VQDimens(Size designSize, std::string resolution)
    : resolution(resolution.empty() ? resolutionOf(designSize) : std::move(resolution)) {
  const Size screen = director().getDesignSize();
  scale_ = scaleOf(screen, designSize);
  scaleHD_ = scaleOf(screen, {1280, 720});
  // Both sides use the horizontal scale, as getDimens() does, so the proportions stay.
  const auto [width, height] = withScreenOrientation(screen, designSize) * scale_.width;
  // Avoids a thin gap at the edge of the screen.
  const auto snappedToEdge = [](float length, float screenLength) {
    // For a design of 854 x 480 on 1280 x 720, the scale is about 1.499 and the height about
    // 719.4, which becomes 720. A length beyond the screen is also cut to the screen.
    return length > screenLength - 2 ? screenLength : length;
  };
  const Size coveredSize{snappedToEdge(width, screen.width), snappedToEdge(height, screen.height)};
  coveredArea_ = {(screen.width - coveredSize.width) / 2, (screen.height - coveredSize.height) / 2,
                  coveredSize.width, coveredSize.height};
}

float VQDimens::getDimensHD(float units) const {
  return units * std::min(scaleHD_.width, scaleHD_.height);
}
