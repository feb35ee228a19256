/*
 * Finds pairs of bodies that touch now but didn't at the previous test, and reports each through
 * onBegin. A test places all bodies in world coordinates, sorts them by their left edges and
 * compares only those whose boxes overlap. The pairs found are kept in together_ for the next
 * test.
 */
#include "engine/overlap/Overlap.h"

#include <algorithm>
#include <cmath>

namespace {

bool canMeet(const Overlap::Filter& a, const Overlap::Filter& b) {
  if (a.group == b.group && a.group != 0) return a.group > 0;
  return (a.mask & b.category) && (b.mask & a.category);
}

// The smaller id always goes into the upper half, so 2 and 5 give the same key in either order.
// Sorting may swap the two bodies between tests.
uint64_t pairKey(uint32_t a, uint32_t b) { return uint64_t(std::min(a, b)) << 32 | std::max(a, b); }

}  // namespace

void Overlap::add(Node& node, std::vector<Shape> shapes, Filter filter) {
  // A node has at most one body. Its new one gets a new id, so overlaps that were already reported
  // are reported again.
  remove(node);
  bodies_.push_back({++lastId_, &node, std::move(shapes), filter, {}});
}

void Overlap::remove(const Node& node) {
  std::erase_if(bodies_, [&](const Body& body) { return body.node.get() == &node; });
}

void Overlap::step() {
  if (++frame_ % every_ != 0) return;
  // Must come before place(), which uses the node without a check.
  std::erase_if(bodies_, [](const Body& body) { return !body.node; });
  points_.clear();
  for (Body& body : bodies_) place(body);
  // From frame to frame the order hardly changes, which insertion sort likes best.
  for (size_t i = 1; i < bodies_.size(); ++i)
    for (size_t j = i; j > 0 && bodies_[j].box.x < bodies_[j - 1].box.x; --j)
      std::swap(bodies_[j], bodies_[j - 1]);

  // Pairs hold ids, not references, because onBegin may add or remove bodies and so move the
  // others in memory. A body can also be gone while its node still exists.
  const auto lives = [this](uint32_t id) {
    return std::ranges::any_of(bodies_, [&](const Body& body) { return body.id == id; });
  };
  for (const Pair& pair : findNewPairs())
    if (pair.first && pair.second && lives(pair.a) && lives(pair.b))
      guarded([&] { onBegin(*pair.first.get(), *pair.second.get()); });
}

void Overlap::place(Body& body) {
  const Affine map = body.node->toWorld();
  body.scale = map.scale();
  Vec2 low{INFINITY, INFINITY}, high = -low;
  body.firstPoint = points_.size();
  for (const Shape& shape : body.shapes) {
    const float radius = shape.radius * body.scale;
    for (const Vec2 point : shape.points) {
      const Vec2 at = points_.emplace_back(map.apply(point));
      low = {std::min(low.x, at.x - radius), std::min(low.y, at.y - radius)};
      high = {std::max(high.x, at.x + radius), std::max(high.y, at.y + radius)};
    }
  }
  body.box = {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool Overlap::touching(const Body& a, const Body& b) const {
  const Vec2* outlineA = &points_[a.firstPoint];
  for (const Shape& shapeA : a.shapes) {
    const Vec2* outlineB = &points_[b.firstPoint];
    for (const Shape& shapeB : b.shapes) {
      if (meet(outlineA, shapeA.points.size(), shapeA.radius * a.scale, outlineB,
               shapeB.points.size(), shapeB.radius * b.scale))
        return true;
      outlineB += shapeB.points.size();
    }
    outlineA += shapeA.points.size();
  }
  return false;
}

std::vector<Overlap::Pair> Overlap::findNewPairs() {
  std::vector<Pair> begun;
  std::unordered_set<uint64_t> now;
  for (size_t i = 0; i < bodies_.size(); ++i) {
    const Body& a = bodies_[i];
    // Thanks to the order, the first box that begins beyond a's right edge ends the search. If a
    // reaches from 10 to 30, a box at 31 and all after it are too far right.
    for (size_t j = i + 1; j < bodies_.size() && bodies_[j].box.x <= a.box.right(); ++j) {
      const Body& b = bodies_[j];
      if (b.box.y > a.box.top() || a.box.y > b.box.top() || !canMeet(a.filter, b.filter)) continue;
      if (!touching(a, b)) continue;
      // Known pairs are noted again, too. A pair missing here counts as separated and is reported
      // when it next meets.
      now.insert(pairKey(a.id, b.id));
      if (together_.contains(pairKey(a.id, b.id))) continue;
      const bool inOrder = a.filter.category <= b.filter.category;
      const Body &lower = inOrder ? a : b, &upper = inOrder ? b : a;
      begun.push_back({lower.id, upper.id, lower.node, upper.node});
    }
  }
  together_ = std::move(now);
  return begun;
}
