/*
 * Converts between nodes and poses, and computes the poses of an animation at a given time from
 * its keyframes.
 */
#include "engine/layout/SkeletonAnimation.h"

#include <algorithm>

#include "engine/node/Sprite.h"

Pose::Pose(const Node& part)
    : numbers{part.getPositionX(), part.getPositionY(), part.getScaleX(),
              part.getScaleY(),    part.getRotation(),  float(part.getOpacity())} {
  if (auto* sprite = dynamic_cast<const Sprite*>(&part)) picture = sprite->getPicture();
}

void Pose::applyTo(Node& part) const {
  part.setPosition(numbers[X], numbers[Y]);
  part.setScale(numbers[ScaleX], numbers[ScaleY]);
  part.setRotation(numbers[Rotation]);
  // Rounds instead of cutting off: 127.6 becomes 128.
  part.setOpacity(int(numbers[Opacity] + 0.5f));
  if (auto* sprite = dynamic_cast<Sprite*>(&part); sprite && sprite->getPicture() != picture)
    sprite->setPicture(picture);
}

void SkeletonAnimation::apply(std::vector<Pose>& poses, double time) const {
  for (auto& track : propertyTracks) {
    auto& pose = poses[track.partIndex];
    // Needs at least one keyframe, and ascending times. Before the first keyframe and after the
    // last one, both ends are the same, so its value holds.
    const auto next = std::ranges::upper_bound(track.keyframes, time, {}, &Keyframe::time);
    const auto& from = next == track.keyframes.begin() ? *next : next[-1];
    const auto& to = next == track.keyframes.end() ? from : *next;
    if (from.picture) pose.picture = from.picture;
    float fraction = to.time > from.time ? float((time - from.time) / (to.time - from.time)) : 0;
    // Between 0:-12 and 0.5:12, the time 0.125 gives the fraction 0.25, which becomes 0.15625
    // here. So the value is -8.25 instead of -6.
    if (!track.isLinear) fraction *= fraction * (3 - 2 * fraction);
    for (int i = 0; i < track.numberCount; ++i)
      pose.numbers[track.firstNumberIndex + i] =
          from.numbers[i] + (to.numbers[i] - from.numbers[i]) * fraction;
  }
}
