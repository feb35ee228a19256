// What all skeletons of one name share: the figure and its movements. docs/animations.md describes
// the file. Whatever is not there has a stand-in: a plate for the figure, and for each movement
// that is asked for a gentle breath, as long as the art manifest says.
#pragma once

#include <deque>

#include "engine/anim/Movement.h"
#include "engine/scene/Node.h"

class SkeletonData : public Object {
 public:
  // Read once and shared for as long as anybody keeps it. x.json, x.atlas, x.ExportJson and plain x
  // are all read from x.skeleton. What is loaded can also be had by its name without the folder.
  static Ref<SkeletonData> get(std::string_view name);
  explicit SkeletonData(std::string_view name);

  const Movement& movement(std::string_view name);  // "" is the first

  const std::string name;
  Ref<Node> figure;                // to be copied
  std::vector<std::string> parts;  // that move; the first is the figure itself
  std::vector<Pose> rest;          // how they stand when nothing moves them
  std::deque<Movement> movements;
};

// The part of a figure that has this name, or null.
Node* findPart(Node& figure, std::string_view name);
