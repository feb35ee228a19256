/*
 * Turns seats into positions and angles on the field, and moves points inside the area of shown().
 */
#include "module/kelpora/script/room/Sight.h"

#include <algorithm>

#include "engine/core/Travel.h"

Vec2 Sight::foot(int seat) const {
  return {isLeft(seat) ? 330.f : 950.f, isBelow(seat) ? margin() : kField.height - margin()};
}

Vec2 Sight::keepInside(Vec2 point, float side, float height) const {
  const Rect all = shown();
  // std::clamp needs a lower bound that isn't above the upper one, so the side margin ends at half
  // the width.
  side = std::min(side, all.width / 2);
  return {std::clamp(point.x, all.x + side, all.right() - side),
          std::clamp(point.y, all.y + height, all.top() - height)};
}

float Sight::aim(int seat, Vec2 at) const { return headingOf(at - center(seat)); }
