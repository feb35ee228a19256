#include "module/kelpora/script/room/Sight.h"

#include <algorithm>
#include <cmath>
#include <numbers>

Vec2 Sight::foot(int seat) const {
  const int at = spot(seat);
  return {at == 0 || at == 3 ? 330.f : 950.f, isBelow(seat) ? margin() : kField.height - margin()};
}

Vec2 Sight::keepInside(Vec2 point, float side, float height) const {
  const Rect all = shown();
  side = std::min(side, all.width / 2);
  return {std::clamp(point.x, all.x + side, all.right() - side),
          std::clamp(point.y, all.y + height, all.top() - height)};
}

float Sight::aim(int seat, Vec2 at) const {
  const Vec2 way = at - center(seat);
  return std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
}
