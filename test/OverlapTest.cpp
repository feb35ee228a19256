/*
 * Checks shapesOverlap() with pairs of shapes, given as points and a radius, after shifting the
 * second shape.
 */
#include "engine/core/Shape.h"

#include <gtest/gtest.h>

TEST(Overlap, ShapesOverlapIfTheyTouch) {
  const Shape square = Shape::box({20, 20}), ball = Shape::circle({0, 0}, 5);
  struct Case {
    Shape a, b;
    Vec2 apart;
    bool together;
  };
  const Case cases[] = {
      {ball, ball, {9, 0}, true},
      {ball, ball, {11, 0}, false},
      {square, ball, {14, 0}, true},
      {square, ball, {14, 14}, false},  // the corner is farther away
      {square, ball, {1, 1}, true},     // inside, touching no edge
      {square, square, {19, 19}, true},
      {square, square, {21, 0}, false},
  };
  for (const Case& c : cases) {
    auto moved = c.b.points;
    for (Vec2& point : moved) point += c.apart;
    EXPECT_EQ(shapesOverlap(c.a.points, c.a.radius, moved, c.b.radius), c.together)
        << c.apart.x << ", " << c.apart.y;
  }
}
