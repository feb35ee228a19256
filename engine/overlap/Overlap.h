// Tells when two nodes begin to overlap. Bodies move and turn with their nodes; nothing is pushed.
#pragma once

#include <cstdint>
#include <functional>
#include <unordered_set>
#include <vector>

#include "engine/overlap/Shape.h"
#include "engine/scene/Node.h"

class Overlap {
 public:
  // Two bodies can meet when each one's mask holds the other's category. Of the same group they
  // always meet when it is above 0, and never when it is below.
  struct Filter {
    uint32_t category = 1, mask = ~0u;
    int group = 0;
  };

  // Once for each time a pair comes together; a is the one of the lower category. Bodies may be
  // added and removed in it.
  std::function<void(Node& a, Node& b)> onBegin;

  void add(Node& node, std::vector<Shape> shapes,
           Filter filter);  // until the node ends or remove()
  void remove(const Node& node);
  size_t count() const { return bodies_.size(); }

  void setTestEvery(int frames) { every_ = frames; }
  void step();  // once a frame

 private:
  struct Body {
    uint32_t id;
    Weak<Node> node;
    std::vector<Shape> shapes;
    Filter filter;
    Rect box;               // in world coordinates, as all below
    float scale = 1;        // of the radii
    size_t firstPoint = 0;  // of its shapes, in points_
  };
  struct Pair {
    uint32_t a, b;
    Weak<Node> first, second;
  };

  void place(Body& body);
  bool touching(const Body& a, const Body& b) const;
  std::vector<Pair> findNewPairs();

  std::vector<Body> bodies_;  // by the left edge of their boxes
  std::vector<Vec2> points_;  // all outlines, in world coordinates
  std::unordered_set<uint64_t> together_;
  uint32_t lastId_ = 0;
  int every_ = 1, frame_ = 0;
};
