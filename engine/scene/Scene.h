// The root node of everything that is displayed. One scene runs at a time.
#pragma once

#include "engine/node/Node.h"

class Scene : public Node {
 public:
  Scene();  // as large as the design screen

  // Even without any input, the screen stays on and the frame rate isn't reduced.
  bool isScreenAlwaysOn = false;
};

enum class TransitionKind { None, SlideInLeft, SlideInRight, SlideInTop, SlideInBottom, Fade };

struct Transition {
  TransitionKind kind = TransitionKind::None;
  double seconds = 0;

  // "slideinl", "slideinr", "slideint", "slideinb" or "fade". With any other name there is no
  // transition.
  static Transition named(std::string_view name, double seconds);
};
