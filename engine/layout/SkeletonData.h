// The data that all skeletons with the same name share: their parts and animations.
// docs/animations.md describes the file. If it is missing, a placeholder picture is used. A missing
// animation is replaced by a slight pulsing, with the duration from the art manifest.
#pragma once

#include <deque>

#include "engine/layout/SkeletonAnimation.h"
#include "engine/node/Node.h"

class SkeletonData : public Object {
 public:
  // Loads the data once; it stays loaded while it is used. x.json, x.atlas, x.ExportJson and plain
  // x all mean x.skeleton. If the data is loaded, its name without the folder is enough.
  static Ref<SkeletonData> get(std::string_view name);
  explicit SkeletonData(std::string_view name);

  const SkeletonAnimation& animation(std::string_view name);  // "" is the first

  const std::string name;
  Ref<Node> root;                      // each skeleton has a copy
  std::vector<std::string> partNames;  // the animated parts; the first is the root
  std::vector<Pose> restPoses;         // their poses without an animation
  std::deque<SkeletonAnimation> animations;
};

// Returns the part with this name, or null.
Node* findPart(Node& root, std::string_view name);
