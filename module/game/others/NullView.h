// Nothing to see: keeps fingers off what lies beneath for a while.
//   addChild(make<NullView>(3), 100);
#pragma once

#include "engine/action/Actions.h"
#include "engine/scene/Director.h"

class NullView : public Node {
 public:
  explicit NullView(double seconds = 5) {
    setContentSize(director().getDesignSize());
    setTouchListener({});
    runAction(sequence(wait(seconds), removeSelf()));
  }
};
