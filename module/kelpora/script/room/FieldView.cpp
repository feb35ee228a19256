/*
 * Calculates gun positions and angles on the screen and limits points to the visible area. With a
 * visible height of 600, the guns stand at y = 60 and 660.
 */
#include "module/kelpora/script/room/FieldView.h"

#include <algorithm>

#include "engine/core/PathPoint.h"

Vec2 FieldView::gunFoot(int seatNumber) const {
  return {isLeft(seatNumber) ? 330.f : 950.f,
          isAtBottom(seatNumber) ? hiddenEdgeHeight() : kFieldSize.height - hiddenEdgeHeight()};
}

Vec2 FieldView::keepInside(Vec2 point, float marginX, float marginY) const {
  const Rect area = visibleArea();
  // Half the width is the limit, as clamp() needs a lower bound that isn't above the upper one.
  marginX = std::min(marginX, area.width / 2);
  return {std::clamp(point.x, area.x + marginX, area.right() - marginX),
          std::clamp(point.y, area.y + marginY, area.top() - marginY)};
}

float FieldView::gunAngle(int seatNumber, Vec2 target) const {
  return headingOf(target - gunCenter(seatNumber));
}
