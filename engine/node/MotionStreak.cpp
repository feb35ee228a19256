/*
 * Records the path of the node and draws it as a textured band that fades with age. onEnter()
 * clears the trail and schedules update(), which ages the points, drops expired ones and records
 * the position; draw() builds triangles from them. Points are kept in the parent's coordinates, so
 * the path stays in place while the node moves on.
 */
#include "engine/node/MotionStreak.h"

#include <algorithm>

MotionStreak::MotionStreak(std::string_view pictureName, float width, double fadeSeconds,
                           float segmentLength)
    : picture_(pictures().get(pictureName)),
      width_(width),
      segmentLength_(segmentLength),
      fadeSeconds_(fadeSeconds) {}

void MotionStreak::onEnter() {
  trail_.clear();
  scheduleInternalUpdate([this](double seconds) { update(seconds); });
}

void MotionStreak::update(double seconds) {
  for (auto& point : trail_) point.age += seconds;
  while (!trail_.empty() && trail_.back().age >= fadeSeconds_) trail_.pop_back();
  const TrailPoint newest{getPosition()};
  // The first point moves along with the node, and becomes fixed when the node is segmentLength_
  // away from the second. From a second point at 0 with length 10, it slides to 9, then a new
  // point starts at 10.
  if (trail_.size() < 2 || trail_[1].position.distance(newest.position) >= segmentLength_)
    trail_.push_front(newest);
  else
    trail_.front() = newest;
}

// Draws two corners for each point of the path, one on each side.
void MotionStreak::draw(Canvas& canvas) {
  if (trail_.size() < 2) return;
  const auto [textureWidth, textureHeight] = picture_->texture->size();
  const auto& region = picture_->region;
  const auto toLocal = transformToParent().inverted();
  std::vector<Vertex> vertices;
  std::vector<int> indices;
  for (size_t i = 0; i < trail_.size(); ++i) {
    // From the older neighbour to the newer one; the two ends use themselves as the missing
    // neighbour.
    const Vec2 direction =
        trail_[i ? i - 1 : 0].position - trail_[std::min(i + 1, trail_.size() - 1)].position;
    // At a right angle to the path, half the width long. The minimum prevents a division by zero
    // when neighbouring points coincide.
    const Vec2 edgeOffset =
        Vec2{-direction.y, direction.x} * (width_ / 2 / std::max(direction.length(), 1e-3f));
    const float ageFraction = float(std::min(trail_[i].age / fadeSeconds_, 1.0));
    const Color color = Color{}.faded(1 - ageFraction);
    const float textureV = (region.y + region.height * ageFraction) / textureHeight;
    const int firstVertex = int(vertices.size());
    vertices.push_back({toLocal.apply(trail_[i].position + edgeOffset),
                        color,
                        {region.x / textureWidth, textureV}});
    vertices.push_back({toLocal.apply(trail_[i].position - edgeOffset),
                        color,
                        {region.right() / textureWidth, textureV}});
    // Two triangles connect this pair of corners with the previous pair.
    if (i > 0)
      indices.insert(indices.end(), {firstVertex - 2, firstVertex - 1, firstVertex, firstVertex - 1,
                                     firstVertex + 1, firstVertex});
  }
  canvas.state.blend = blend_;
  canvas.drawTriangles(picture_->texture.get(), vertices, indices);
  canvas.state.blend = Blend::Normal;
}
