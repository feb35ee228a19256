#include "module/kelpora/script/room/FieldView.h"

#include <algorithm>

#include "engine/core/PathPoint.h"

Vec2 FieldView::foot(int seat) const {
  return {isLeft(seat) ? 330.f : 950.f, isBelow(seat) ? margin() : kField.height - margin()};
}

Vec2 FieldView::keepInside(Vec2 point, float marginX, float marginY) const {
  const Rect visible = visibleArea();
  marginX = std::min(marginX, visible.width / 2);
  return {std::clamp(point.x, visible.x + marginX, visible.right() - marginX),
          std::clamp(point.y, visible.y + marginY, visible.top() - marginY)};
}

float FieldView::gunAngle(int seat, Vec2 target) const { return headingOf(target - center(seat)); }
