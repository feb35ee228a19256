/*
 * Turns the even progress of an action into an eased one. Only the Out curves are written out;
 * eased() finds the family by the order of the enum and gets In and InOut by mirroring the Out
 * curve. Progress at or beyond either end is answered first, so curves that only come close to 0
 * or 1 still start and end exactly.
 */
#include <cmath>
#include <numbers>

#include "engine/action/Actions.h"

namespace {

constexpr float kPi = std::numbers::pi_v<float>;

float bounce(float t) {
  // The steepness is 2.75 squared, so the first piece reaches 1 just at t = 1 / 2.75. Each later
  // piece is the same parabola, moved to its middle and raised to its lowest value.
  constexpr float kSteepness = 7.5625f;
  if (t < 1 / 2.75f) return kSteepness * t * t;
  const float middle = t < 2 / 2.75f ? 1.5f : t < 2.5f / 2.75f ? 2.25f : 2.625f;
  const float lowest = t < 2 / 2.75f ? 0.75f : t < 2.5f / 2.75f ? 0.9375f : 0.984375f;
  t -= middle / 2.75f;
  return kSteepness * t * t + lowest;
}

float elastic(float t, float period) {  // the Out variant
  return std::pow(2.f, -10 * t) * std::sin((t - period / 4) * 2 * kPi / period) + 1;
}

// The Out variant of each family: fast at first, then slower. The other two are derived from it.
float easedOut(Ease family, float t, float rate) {
  constexpr float kOvershoot = 1.70158f;
  const float rest = 1 - t;
  switch (family) {
    case Ease::Out:
      // A rate of 0 selects the default, here a square.
      return 1 - std::pow(rest, rate ? rate : 2);
    case Ease::ExponentialOut:
      return 1 - std::pow(2.f, -10 * t);
    case Ease::SineOut:
      return std::sin(t * kPi / 2);
    case Ease::QuadraticOut:
      return 1 - rest * rest;
    case Ease::ElasticOut:
      return elastic(t, rate ? rate : 0.3f);
    case Ease::BackOut:
      return 1 - rest * rest * ((kOvershoot + 1) * rest - kOvershoot);
    default:
      return bounce(t);
  }
}

}  // namespace

// The enum contains groups of three: In, Out, InOut.
float eased(Ease kind, float progress, float rate) {
  if (progress <= 0 || progress >= 1) return progress <= 0 ? 0 : 1;
  const int variant = int(kind) % 3;
  // A kind with the number 5 has variant 2, and its family is 5 - 2 + 1 = 4, the Out member of the
  // same group.
  const Ease family = Ease(int(kind) - variant + 1);
  if (variant == 1) return easedOut(family, progress, rate);
  if (variant == 0) return 1 - easedOut(family, 1 - progress, rate);
  // The first half is the In curve at half size, the second the Out curve. For QuadraticOut,
  // progress 0.25 gives (1 - 0.75) / 2 = 0.125.
  return progress < 0.5f ? (1 - easedOut(family, 1 - 2 * progress, rate)) / 2
                         : (1 + easedOut(family, 2 * progress - 1, rate)) / 2;
}
