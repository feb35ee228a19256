// The picture of a fish: its skeleton and the shadow below it.
#pragma once

#include "engine/layout/Skeleton.h"

struct FishKind;

class FishBody : public Skeleton {
 public:
  // `startFraction` is the fraction at which its animation starts, 0 to 1, so that a school doesn't
  // move in step.
  FishBody(const FishKind& kind, double startFraction);

  const FishKind& kind;

  void setExtraScale(float extraScale);  // in addition to the scale of its kind
  double playDeath();                    // plays its death animation, and returns the duration

 protected:
  void drawTree(Canvas& canvas) override;

 private:
  void repeatSpecialAnimation();

  int normalRounds_ = 0;  // of the normal animation
};

// For windows: shows a moving fish of this kind, centred in `parent` and scaled to `size`.
void showFish(Node& parent, int kindId, Size size);
void showFish(Node& parent, std::string_view fishName, Size size);
