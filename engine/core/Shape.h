// Convex shapes, to check whether two objects touch. They are in the node's coordinates.
#pragma once

#include <span>
#include <vector>

#include "engine/core/Geometry.h"

// A circle has one point and a radius, a polygon its corners (convex, in either direction).
struct Shape {
  std::vector<Vec2> points;
  float radius = 0;

  static Shape circle(Vec2 center, float radius) { return {{center}, radius}; }
  static Shape polygon(std::vector<Vec2> corners) { return {std::move(corners), 0}; }
  static Shape box(Size size, Vec2 center = {}) {
    const float halfWidth = size.width / 2, halfHeight = size.height / 2;
    return polygon({center + Vec2{-halfWidth, -halfHeight}, center + Vec2{halfWidth, -halfHeight},
                    center + Vec2{halfWidth, halfHeight}, center + Vec2{-halfWidth, halfHeight}});
  }
};

// Whether two shapes overlap or touch. Each has a number of points; a circle has one and a radius.
bool shapesOverlap(std::span<const Vec2> pointsA, float radiusA, std::span<const Vec2> pointsB,
                   float radiusB);
