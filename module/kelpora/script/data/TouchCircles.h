// The area in which a touch hits a fish: a chain of circles along its body. The first circle is in
// the middle. The others are alternately in front of it and behind it, and each reaches back to the
// centre of its neighbour. Without radii there is one circle, as wide as the larger side of the
// fish.
#pragma once

#include <vector>

#include "engine/core/Geometry.h"

class TouchCircles {
 public:
  TouchCircles(Size size, const std::vector<float>& radii);

  // Whether a circle around `point` touches the fish, which is at `fishPosition` and turned
  // counter-clockwise by `fishDegrees`.
  bool touches(Vec2 fishPosition, float fishDegrees, Vec2 point, float radius = 1) const;

  struct Circle {
    float offset = 0;  // of its centre from the middle, along the body
    float radius = 0;

    bool operator==(const Circle&) const = default;
  };
  const std::vector<Circle>& circles() const { return circles_; }

 private:
  std::vector<Circle> circles_;
};
