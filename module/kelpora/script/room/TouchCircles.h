// What a finger has to meet to touch a fish: a chain of circles along its body. The first lies in
// the middle, the others turn by turn before and behind it, each reaching back to the middle of its
// neighbour. A fish without any is one circle as wide as its larger side.
#pragma once

#include <vector>

#include "engine/core/Geometry.h"

class TouchCircles {
 public:
  TouchCircles(Size size, const std::vector<float>& radii);

  // With the fish at that place, turned by so many degrees against the clock.
  bool meet(Vec2 fish, float degrees, Vec2 point, float radius = 1) const;

  struct Circle {
    float x = 0;  // along the body
    float radius = 0;

    bool operator==(const Circle&) const = default;
  };
  const std::vector<Circle>& circles() const { return circles_; }

 private:
  std::vector<Circle> circles_;
};
