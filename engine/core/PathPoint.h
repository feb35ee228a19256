// Points on a path: a line, a curve, a circle or a reflected line. The fraction is 0 at the start
// and 1 at the end. The heading is in degrees, counter-clockwise from the positive x axis.
#pragma once

#include "engine/core/Geometry.h"

struct PathPoint {
  Vec2 position;
  float heading = 0;
};

float headingOf(Vec2 direction);  // in degrees, as above

PathPoint pointOnLine(Vec2 from, Vec2 to, float fraction);
// A quadratic Bezier curve.
PathPoint pointOnCurve(Vec2 from, Vec2 control, Vec2 to, float fraction);

// Moves around the centre for a number of full turns, and on to the end. If start and end have
// different distances from the centre, the path is a spiral.
PathPoint pointOnCircle(Vec2 center, Vec2 from, Vec2 to, int fullTurns, bool isClockwise,
                        float fraction);

// Moves straight for a distance. The walls of a box reflect the movement.
PathPoint pointAfterBounces(const Rect& walls, Vec2 from, float heading, float distance);
