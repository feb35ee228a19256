// Where something is on its way, and which way it heads there. The fraction runs from 0, the start,
// to 1, the end; the heading is in degrees, counter-clockwise from the positive x axis.
#pragma once

#include "engine/core/Geometry.h"

struct PathPoint {
  Vec2 position;
  float heading = 0;
};

float headingOf(Vec2 way);  // in those degrees

PathPoint travelLine(Vec2 from, Vec2 to, float fraction);
PathPoint travelCurve(Vec2 from, Vec2 control, Vec2 to,
                      float fraction);  // a quadratic Bezier curve

// So many whole turns about the centre, and then on to the end. Where the ends are not equally far
// from the centre, the way winds in or out.
PathPoint travelCircle(Vec2 center, Vec2 from, Vec2 to, int turns, bool clockwise, float fraction);

// So far straight on, thrown back by the walls of a box.
PathPoint travelBounce(const Rect& walls, Vec2 from, float heading, float distance);
