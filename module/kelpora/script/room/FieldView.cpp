#include "module/kelpora/script/room/FieldView.h"

#include <algorithm>

#include "engine/core/PathPoint.h"

Vec2 FieldView::foot(int seat) const {
  return {isLeft(seat) ? 330.f : 950.f, isBelow(seat) ? margin() : kField.height - margin()};
}

Vec2 FieldView::keepInside(Vec2 point, float side, float height) const {
  const Rect all = visibleArea();
  side = std::min(side, all.width / 2);
  return {std::clamp(point.x, all.x + side, all.right() - side),
          std::clamp(point.y, all.y + height, all.top() - height)};
}

float FieldView::aim(int seat, Vec2 at) const { return headingOf(at - center(seat)); }
