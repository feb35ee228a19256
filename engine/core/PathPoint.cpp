#include "engine/core/PathPoint.h"

#include <cmath>
#include <numbers>

namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

float angle(Vec2 direction) { return std::atan2(direction.y, direction.x); }

// Reflects a coordinate that is beyond a wall, as often as necessary. Returns whether the movement
// now goes backwards.
bool folded(float& at, float wall, float room) {
  const float rooms = std::floor((at - wall) / room), within = at - wall - rooms * room;
  const bool back = std::fmod(rooms, 2.f) != 0;
  at = wall + (back ? room - within : within);
  return back;
}

}  // namespace

float headingOf(Vec2 way) { return angle(way) * 360 / kTurn; }

PathPoint travelLine(Vec2 from, Vec2 to, float fraction) {
  return {from * (1 - fraction) + to * fraction, headingOf(to - from)};
}

PathPoint travelCurve(Vec2 from, Vec2 control, Vec2 to, float fraction) {
  const auto in = from * (1 - fraction) + control * fraction;
  const auto out = control * (1 - fraction) + to * fraction;
  // At an end where the control point is, the heading is that of a straight line between the ends.
  const auto direction = in == out ? to - from : out - in;
  return {in * (1 - fraction) + out * fraction, headingOf(direction)};
}

PathPoint travelCircle(Vec2 center, Vec2 from, Vec2 to, int turns, bool clockwise, float fraction) {
  const auto start = from - center, end = to - center;
  float way = angle(end) - angle(start);
  if (clockwise && way > 0) way -= kTurn;
  if (!clockwise && way < 0) way += kTurn;
  way += float(clockwise ? -turns : turns) * kTurn;

  float now = angle(start) + way * fraction;
  float widening = end.length() - start.length();
  float radius = start.length() + widening * fraction;
  Vec2 outward{std::cos(now), std::sin(now)}, along{-outward.y, outward.x};
  return {center + outward * radius, headingOf(outward * widening + along * (radius * way))};
}

PathPoint travelBounce(const Rect& walls, Vec2 from, float heading, float distance) {
  Vec2 direction = Vec2::fromAngle(heading), at = from + direction * distance;
  if (folded(at.x, walls.x, walls.width)) direction.x = -direction.x;
  if (folded(at.y, walls.y, walls.height)) direction.y = -direction.y;
  return {at, headingOf(direction)};
}
