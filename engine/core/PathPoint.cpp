/*
 * Computes a position and a heading on four kinds of path: a line, a curve with one control point,
 * a circle or spiral, and a straight flight between reflecting walls. The first three take a
 * fraction of the way, the last a distance. Headings are in degrees, 0 to the right and 90 up.
 */
#include "engine/core/PathPoint.h"

#include <cmath>
#include <numbers>

namespace {

constexpr float kFullTurnRadians = 2 * std::numbers::pi_v<float>;

float radiansOf(Vec2 direction) { return std::atan2(direction.y, direction.x); }

// Reflects a coordinate that is beyond a wall, as often as necessary. Returns whether the movement
// now goes backwards.
bool reflect(float& coordinate, float lowWall, float distanceBetweenWalls) {
  // With walls at 0 and 10, 13 has one crossing and offset 3, so it becomes 7, going backwards. 25
  // has two and becomes 5, going forwards. For -3, floor gives -1 and offset 7, which becomes 3.
  // The distance is a divisor and mustn't be 0.
  const float crossings = std::floor((coordinate - lowWall) / distanceBetweenWalls),
              offset = coordinate - lowWall - crossings * distanceBetweenWalls;
  // fmod keeps the sign, so an odd negative count gives -1. Hence the comparison with 0, not 1.
  const bool isBackwards = std::fmod(crossings, 2.f) != 0;
  coordinate = lowWall + (isBackwards ? distanceBetweenWalls - offset : offset);
  return isBackwards;
}

}  // namespace

// From -180 to 180. A zero vector gives 0.
float headingOf(Vec2 direction) { return radiansOf(direction) * 360 / kFullTurnRadians; }

PathPoint pointOnLine(Vec2 from, Vec2 to, float fraction) {
  return {from * (1 - fraction) + to * fraction, headingOf(to - from)};
}

PathPoint pointOnCurve(Vec2 from, Vec2 control, Vec2 to, float fraction) {
  // The point slides along the line between two points that themselves slide along the two legs,
  // so that line is the tangent.
  const auto tangentStart = from * (1 - fraction) + control * fraction;
  const auto tangentEnd = control * (1 - fraction) + to * fraction;
  // At an end where the control point is, the heading is that of a straight line between the ends.
  const auto direction = tangentStart == tangentEnd ? to - from : tangentEnd - tangentStart;
  return {tangentStart * (1 - fraction) + tangentEnd * fraction, headingOf(direction)};
}

PathPoint pointOnCircle(Vec2 center, Vec2 from, Vec2 to, int fullTurns, bool isClockwise,
                        float fraction) {
  const auto startOffset = from - center, endOffset = to - center;
  float turnRadians = radiansOf(endOffset) - radiansOf(startOffset);
  // The difference of two angles may go the wrong way round. From 170 to -170 degrees it is -340:
  // right for clockwise, while counterclockwise needs 20.
  if (isClockwise && turnRadians > 0) turnRadians -= kFullTurnRadians;
  if (!isClockwise && turnRadians < 0) turnRadians += kFullTurnRadians;
  turnRadians += float(isClockwise ? -fullTurns : fullTurns) * kFullTurnRadians;

  float currentRadians = radiansOf(startOffset) + turnRadians * fraction;
  float radiusChange = endOffset.length() - startOffset.length();
  // If the ends are at different distances from the center, the path is a spiral.
  float radius = startOffset.length() + radiusChange * fraction;
  Vec2 outward{std::cos(currentRadians), std::sin(currentRadians)}, tangent{-outward.y, outward.x};
  // The heading adds the outward and the sideways speed. A clockwise turn is negative and so
  // reverses the tangent.
  return {center + outward * radius,
          headingOf(outward * radiusChange + tangent * (radius * turnRadians))};
}

PathPoint pointAfterBounces(const Rect& walls, Vec2 from, float heading, float distance) {
  // First flies straight through the walls, then folds each coordinate back separately.
  Vec2 direction = Vec2::fromAngle(heading), position = from + direction * distance;
  if (reflect(position.x, walls.x, walls.width)) direction.x = -direction.x;
  if (reflect(position.y, walls.y, walls.height)) direction.y = -direction.y;
  return {position, headingOf(direction)};
}
