// The root of what is shown. One scene runs at a time.
#pragma once

#include "engine/scene/Node.h"

class Scene : public Node {
 public:
  Scene();  // as large as the design screen

  // Who touches nothing looks on all the same: it gets neither dark nor slow.
  bool screenAlwaysOn = false;
};

enum class TransitionKind { None, SlideInLeft, SlideInRight, SlideInTop, SlideInBottom, Fade };

struct Transition {
  TransitionKind kind = TransitionKind::None;
  double seconds = 0;

  // "slideinl", "slideinr", "slideint", "slideinb", "fade"; anything else replaces at once.
  static Transition named(std::string_view name, double seconds);
};
