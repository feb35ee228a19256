#include "engine/core/PathPoint.h"

#include <cmath>
#include <numbers>

namespace {

constexpr float kFullTurn = 2 * std::numbers::pi_v<float>;

float angle(Vec2 direction) { return std::atan2(direction.y, direction.x); }

// Reflects a coordinate that is beyond a wall, as often as necessary. Returns whether the movement
// now goes backwards.
bool reflect(float& coordinate, float wall, float width) {
  const float crossings = std::floor((coordinate - wall) / width),
              offset = coordinate - wall - crossings * width;
  const bool isBackwards = std::fmod(crossings, 2.f) != 0;
  coordinate = wall + (isBackwards ? width - offset : offset);
  return isBackwards;
}

}  // namespace

float headingOf(Vec2 direction) { return angle(direction) * 360 / kFullTurn; }

PathPoint travelLine(Vec2 from, Vec2 to, float fraction) {
  return {from * (1 - fraction) + to * fraction, headingOf(to - from)};
}

PathPoint travelCurve(Vec2 from, Vec2 control, Vec2 to, float fraction) {
  const auto tail = from * (1 - fraction) + control * fraction;
  const auto head = control * (1 - fraction) + to * fraction;
  // At an end where the control point is, the heading is that of a straight line between the ends.
  const auto direction = tail == head ? to - from : head - tail;
  return {tail * (1 - fraction) + head * fraction, headingOf(direction)};
}

PathPoint travelCircle(Vec2 center, Vec2 from, Vec2 to, int turns, bool isClockwise,
                       float fraction) {
  const auto start = from - center, end = to - center;
  float turnAngle = angle(end) - angle(start);
  if (isClockwise && turnAngle > 0) turnAngle -= kFullTurn;
  if (!isClockwise && turnAngle < 0) turnAngle += kFullTurn;
  turnAngle += float(isClockwise ? -turns : turns) * kFullTurn;

  float currentAngle = angle(start) + turnAngle * fraction;
  float radiusChange = end.length() - start.length();
  float radius = start.length() + radiusChange * fraction;
  Vec2 outward{std::cos(currentAngle), std::sin(currentAngle)}, tangent{-outward.y, outward.x};
  return {center + outward * radius,
          headingOf(outward * radiusChange + tangent * (radius * turnAngle))};
}

PathPoint travelBounce(const Rect& walls, Vec2 from, float heading, float distance) {
  Vec2 direction = Vec2::fromAngle(heading), position = from + direction * distance;
  if (reflect(position.x, walls.x, walls.width)) direction.x = -direction.x;
  if (reflect(position.y, walls.y, walls.height)) direction.y = -direction.y;
  return {position, headingOf(direction)};
}
