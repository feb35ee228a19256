/*
 * Lays circles along a fish's body and tests whether a finger's circle meets one of them, once
 * they are turned and moved with the fish.
 */
#include "module/kelpora/script/room/TouchCircles.h"

#include <algorithm>

TouchCircles::TouchCircles(Size size, const std::vector<float>& radii) {
  if (radii.empty()) circles_ = {{0, std::max(size.width, size.height) / 2}};
  float frontEnd = 0, backEnd = 0;
  for (size_t i = 0; i < radii.size(); ++i) {
    float& end = i % 2 ? frontEnd : backEnd;
    // Radii of 50, 40, 30 and 20 put the centers at 0, 40, -30 and 60.
    if (i > 0) end += radii[i];
    circles_.push_back({i % 2 ? frontEnd : -backEnd, radii[i]});
  }
}

bool TouchCircles::touches(Vec2 position, float degrees, Vec2 point, float radius) const {
  const Vec2 direction = Vec2::fromAngle(degrees);
  return std::ranges::any_of(circles_, [&](const Circle& circle) {
    return point.distance(position + direction * circle.x) <= circle.radius + radius;
  });
}
