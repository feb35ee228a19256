/*
 * Tests whether two convex shapes overlap or touch. shapesOverlap() chooses by the number of
 * points: two circles compare the distance between their centres, a circle and a polygon go to
 * circleMeetsPolygon(), and two polygons overlap unless an edge of one of them gives a dividing
 * line. Distances stay squared, which saves the square roots.
 */
#include "engine/core/Shape.h"

#include <algorithm>
#include <limits>

namespace {

float lengthSquared(Vec2 vector) { return vector.dot(vector); }

float squaredDistanceToEdge(Vec2 point, Vec2 from, Vec2 to) {
  const Vec2 edge = to - from;
  const float edgeLengthSquared = lengthSquared(edge);
  // Clamping keeps the nearest point between the two ends. Two equal corners give an edge of
  // length 0, which must not be divided by.
  const float fraction = edgeLengthSquared > 0
                             ? std::clamp((point - from).dot(edge) / edgeLengthSquared, 0.f, 1.f)
                             : 0;
  return lengthSquared(point - (from + edge * fraction));
}

bool circleMeetsPolygon(Vec2 center, float radius, std::span<const Vec2> corners) {
  bool isLeftOfAnEdge = false, isRightOfAnEdge = false;
  for (size_t i = 0; i < corners.size(); ++i) {
    const Vec2 from = corners[i], to = corners[(i + 1) % corners.size()];
    if (squaredDistanceToEdge(center, from, to) <= radius * radius) return true;
    const float side =
        (to.x - from.x) * (center.y - from.y) - (to.y - from.y) * (center.x - from.x);
    (side > 0 ? isLeftOfAnEdge : isRightOfAnEdge) = true;
  }
  return isLeftOfAnEdge != isRightOfAnEdge;  // on the same side of every edge: inside
}

// Whether a line parallel to one of polygon A's edges separates the two polygons.
bool hasSeparatingEdge(std::span<const Vec2> polygonA, std::span<const Vec2> polygonB) {
  const auto projectedRange = [](std::span<const Vec2> points, Vec2 axis) {
    float low = std::numeric_limits<float>::max(), high = -low;
    for (const Vec2 point : points) {
      const float position = point.dot(axis);
      low = std::min(low, position);
      high = std::max(high, position);
    }
    return std::pair(low, high);
  };
  for (size_t i = 0; i < polygonA.size(); ++i) {
    const Vec2 edge = polygonA[(i + 1) % polygonA.size()] - polygonA[i], axis{-edge.y, edge.x};
    const auto [lowA, highA] = projectedRange(polygonA, axis);
    const auto [lowB, highB] = projectedRange(polygonB, axis);
    // Only a real gap separates: ranges of 0 to 2 and 2 to 4 touch, and count as overlapping. The
    // axis needn't have length 1, since it scales both ranges alike.
    if (highA < lowB || highB < lowA) return true;
  }
  return false;
}

}  // namespace

bool shapesOverlap(std::span<const Vec2> pointsA, float radiusA, std::span<const Vec2> pointsB,
                   float radiusB) {
  if (pointsA.size() == 1 && pointsB.size() == 1) {
    const float maxDistance = radiusA + radiusB;
    return lengthSquared(pointsA[0] - pointsB[0]) <= maxDistance * maxDistance;
  }
  if (pointsA.size() == 1) return circleMeetsPolygon(pointsA[0], radiusA, pointsB);
  if (pointsB.size() == 1) return circleMeetsPolygon(pointsB[0], radiusB, pointsA);
  // Both calls are needed, since the dividing line may be parallel to an edge of only one polygon.
  return !hasSeparatingEdge(pointsA, pointsB) && !hasSeparatingEdge(pointsB, pointsA);
}
