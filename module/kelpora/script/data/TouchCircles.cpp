#include "module/kelpora/script/data/TouchCircles.h"

#include <algorithm>

TouchCircles::TouchCircles(Size size, const std::vector<float>& radii) {
  if (radii.empty()) circles_ = {{0, std::max(size.width, size.height) / 2}};
  // From the middle of the fish to the centre of the last circle in front of it and behind it.
  float frontCenterDistance = 0, backCenterDistance = 0;
  for (size_t i = 0; i < radii.size(); ++i) {
    float& centerDistance = i % 2 ? frontCenterDistance : backCenterDistance;
    if (i > 0) centerDistance += radii[i];
    circles_.push_back({i % 2 ? frontCenterDistance : -backCenterDistance, radii[i]});
  }
}

bool TouchCircles::touches(Vec2 fishPosition, float fishDegrees, Vec2 point, float radius) const {
  const Vec2 direction = Vec2::fromAngle(fishDegrees);
  return std::ranges::any_of(circles_, [&](const Circle& circle) {
    return point.distance(fishPosition + direction * circle.offset) <= circle.radius + radius;
  });
}
