// Convex shapes, to check whether two objects touch. They are in the node's coordinates.
#pragma once

#include <cstddef>
#include <vector>

#include "engine/core/Geometry.h"

// A circle has one point and a radius, a polygon its corners (convex, in either direction).
struct Shape {
  std::vector<Vec2> points;
  float radius = 0;

  static Shape circle(Vec2 center, float radius) { return {{center}, radius}; }
  static Shape polygon(std::vector<Vec2> corners) { return {std::move(corners), 0}; }
  static Shape box(Size size, Vec2 center = {}) {
    const float w = size.width / 2, h = size.height / 2;
    return polygon(
        {center + Vec2{-w, -h}, center + Vec2{w, -h}, center + Vec2{w, h}, center + Vec2{-w, h}});
  }
};

// Whether two shapes overlap or touch. Each has a number of points; a circle has one and a radius.
bool shapesOverlap(const Vec2* a, size_t countA, float radiusA, const Vec2* b, size_t countB,
                   float radiusB);
