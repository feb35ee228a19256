#include "engine/core/Shape.h"

#include <algorithm>
#include <limits>

namespace {

float lengthSquared(Vec2 vector) { return vector.dot(vector); }

float squaredDistanceToEdge(Vec2 point, Vec2 from, Vec2 to) {
  const Vec2 edge = to - from;
  const float edgeLengthSquared = lengthSquared(edge);
  const float fraction = edgeLengthSquared > 0
                             ? std::clamp((point - from).dot(edge) / edgeLengthSquared, 0.f, 1.f)
                             : 0;
  return lengthSquared(point - (from + edge * fraction));
}

bool circleMeetsPolygon(Vec2 center, float radius, const Vec2* corners, size_t count) {
  bool isLeftOfAnEdge = false, isRightOfAnEdge = false;
  for (size_t i = 0; i < count; ++i) {
    const Vec2 from = corners[i], to = corners[(i + 1) % count];
    if (squaredDistanceToEdge(center, from, to) <= radius * radius) return true;
    const float side =
        (to.x - from.x) * (center.y - from.y) - (to.y - from.y) * (center.x - from.x);
    (side > 0 ? isLeftOfAnEdge : isRightOfAnEdge) = true;
  }
  return isLeftOfAnEdge != isRightOfAnEdge;  // on the same side of every edge: inside
}

// Whether a line parallel to one of polygon A's edges separates the two polygons.
bool hasSeparatingEdge(const Vec2* pointsA, size_t countA, const Vec2* pointsB, size_t countB) {
  const auto projectedRange = [](const Vec2* points, size_t count, Vec2 axis) {
    float low = std::numeric_limits<float>::max(), high = -low;
    for (size_t i = 0; i < count; ++i) {
      const float position = points[i].dot(axis);
      low = std::min(low, position);
      high = std::max(high, position);
    }
    return std::pair(low, high);
  };
  for (size_t i = 0; i < countA; ++i) {
    const Vec2 edge = pointsA[(i + 1) % countA] - pointsA[i], axis{-edge.y, edge.x};
    const auto [lowA, highA] = projectedRange(pointsA, countA, axis);
    const auto [lowB, highB] = projectedRange(pointsB, countB, axis);
    if (highA < lowB || highB < lowA) return true;
  }
  return false;
}

}  // namespace

bool shapesOverlap(const Vec2* pointsA, size_t countA, float radiusA, const Vec2* pointsB,
                   size_t countB, float radiusB) {
  if (countA == 1 && countB == 1) {
    const float maxDistance = radiusA + radiusB;
    return lengthSquared(*pointsA - *pointsB) <= maxDistance * maxDistance;
  }
  if (countA == 1) return circleMeetsPolygon(*pointsA, radiusA, pointsB, countB);
  if (countB == 1) return circleMeetsPolygon(*pointsB, radiusB, pointsA, countA);
  return !hasSeparatingEdge(pointsA, countA, pointsB, countB) &&
         !hasSeparatingEdge(pointsB, countB, pointsA, countA);
}
