// A fish as it is drawn: its figure, which beats its tail, and the shadow below it.
#pragma once

#include "engine/anim/Skeleton.h"

struct FishKind;

class FishBody : public Skeleton {
 public:
  // So far into its movement, 0 to 1: a school does not beat as one.
  FishBody(const FishKind& kind, double from);

  const FishKind& kind;

  void grow(float more);  // beyond the scale of its kind
  double die();           // plays its own death; how long it takes

 protected:
  void drawTree(Canvas& canvas) override;

 private:
  void showOff();

  int beats_ = 0;
};
