/*
 * Draws a fading band along the path of a node. Each update ages the points, drops the oldest at
 * the back and records the position at the front; draw() makes a strip of triangles from them. The
 * points are in the parent's coordinates, as positions are, and are converted to the node's own
 * for drawing.
 */
#include "engine/anim/MotionStreak.h"

#include <algorithm>

MotionStreak::MotionStreak(std::string_view picture, float width, double fadeSeconds, float step)
    : picture_(pictures().get(picture)), width_(width), step_(step), fadeSeconds_(fadeSeconds) {}

void MotionStreak::onEnter() {
  // Forgets the old path, or the band would stretch from the place where the node was before.
  way_.clear();
  scheduleOwnUpdate([this](double seconds) { update(seconds); });
}

void MotionStreak::update(double seconds) {
  for (auto& place : way_) place.age += seconds;
  while (!way_.empty() && way_.back().age >= fadeSeconds_) way_.pop_back();
  const Place here{getPosition()};
  // The front point moves along with the node, and its age starts again at 0. Once the point
  // behind it is step_ away, the front stays where it is and a new one is added.
  if (way_.size() < 2 || way_[1].point.distance(here.point) >= step_)
    way_.push_front(here);
  else
    way_.front() = here;
}

// Draws two corners for each point of the path, one on each side.
void MotionStreak::draw(Canvas& canvas) {
  if (way_.size() < 2) return;
  const auto [width, height] = picture_->texture->size();
  const auto& region = picture_->region;
  const auto toOwn = toParent().inverted();
  std::vector<Vertex> vertices;
  std::vector<int> indices;
  for (size_t i = 0; i < way_.size(); ++i) {
    // From the older neighbour to the newer one, as the front is the newest. At both ends the
    // point itself takes the place of the missing neighbour.
    const Vec2 along = way_[i ? i - 1 : 0].point - way_[std::min(i + 1, way_.size() - 1)].point;
    // The least length avoids a division by 0 when the neighbours are at the same place, as with a
    // node at rest.
    const Vec2 across = Vec2{-along.y, along.x} * (width_ / 2 / std::max(along.length(), 1e-3f));
    const float gone = float(std::min(way_[i].age / fadeSeconds_, 1.0));
    const Color color = Color{}.faded(1 - gone);
    const float v = (region.y + region.height * gone) / height;
    // Each point after the first adds two triangles with the corners of the one before: the second
    // point has first = 2 and adds 0, 1, 2 and 1, 3, 2.
    const int first = int(vertices.size());
    vertices.push_back({toOwn.apply(way_[i].point + across), color, {region.x / width, v}});
    vertices.push_back({toOwn.apply(way_[i].point - across), color, {region.right() / width, v}});
    if (i > 0)
      indices.insert(indices.end(), {first - 2, first - 1, first, first - 1, first + 1, first});
  }
  canvas.state.blend = blend_;
  canvas.triangles(picture_->texture.get(), vertices, indices);
  canvas.state.blend = Blend::Normal;
}
