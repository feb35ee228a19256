// An invisible node that blocks all touches of what is below it for a while:
//   addChild(make<NullView>(3), 100);
#pragma once

#include "engine/node/Actions.h"
#include "engine/scene/Director.h"

class NullView : public Node {
 public:
  explicit NullView(double seconds = 5) {
    setContentSize(director().getDesignSize());
    setTouchListener({});
    runAction(sequence(wait(seconds), removeSelf()));
  }
};
