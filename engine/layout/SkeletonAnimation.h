// One named animation of a skeleton: the movement of its parts, and events at certain times.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/draw/Picture.h"

class Node;

// The state of a part at one moment.
struct Pose {
  enum Number { X, Y, ScaleX, ScaleY, Rotation, Opacity, kNumberCount };

  explicit Pose(const Node& part);
  void applyTo(Node& part) const;

  std::array<float, kNumberCount> numbers;
  Ref<Picture> picture;
};

struct SkeletonAnimation {
  struct Keyframe {
    double time;
    float numbers[2];
    Ref<Picture> picture;
  };
  struct PropertyTrack {  // one property of one part
    size_t partIndex;
    int firstNumberIndex, numberCount;  // indices in Pose::numbers; the count is 0 for a picture
    bool isLinear;  // constant speed; otherwise slow at each keyframe, faster between them
    std::vector<Keyframe> keyframes;
  };
  struct CustomEvent {
    double time;
    std::string name;
  };

  void apply(std::vector<Pose>& poses, double time) const;

  std::string name;
  double durationSeconds = 1;
  bool loops = false;
  std::vector<PropertyTrack> propertyTracks;
  std::vector<CustomEvent> customEvents;  // in the order of their times
};
