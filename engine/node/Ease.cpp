/*
 * Converts the linear progress of an action into an eased one. For each family, only the Out curve
 * is written as a formula; eased() mirrors it for In and joins two half-size copies for InOut. The
 * order of the Ease enum is therefore part of the calculation.
 */
#include <cmath>
#include <numbers>

#include "engine/node/Actions.h"

namespace {

constexpr float kPi = std::numbers::pi_v<float>;

float bounce(float t) {
  constexpr float kSteepness = 7.5625f;
  if (t < 1 / 2.75f) return kSteepness * t * t;
  // Each later bounce is the same parabola, moved to its own middle and raised so that it reaches
  // 1 at both ends: 7.5625 * (0.5 / 2.75)² + 0.75 = 1.
  const float middle = t < 2 / 2.75f ? 1.5f : t < 2.5f / 2.75f ? 2.25f : 2.625f;
  const float lowestValue = t < 2 / 2.75f ? 0.75f : t < 2.5f / 2.75f ? 0.9375f : 0.984375f;
  t -= middle / 2.75f;
  return kSteepness * t * t + lowestValue;
}

float elastic(float t, float period) {  // the Out variant
  return std::pow(2.f, -10 * t) * std::sin((t - period / 4) * 2 * kPi / period) + 1;
}

// The Out variant of each family: fast at first, then slower. The other two are derived from it.
float easedOut(Ease family, float progress, float exponentOrPeriod) {
  constexpr float kOvershoot = 1.70158f;
  const float remaining = 1 - progress;
  switch (family) {
    case Ease::Out:
      return 1 - std::pow(remaining, exponentOrPeriod ? exponentOrPeriod : 2);
    case Ease::ExponentialOut:
      return 1 - std::pow(2.f, -10 * progress);
    case Ease::SineOut:
      return std::sin(progress * kPi / 2);
    case Ease::QuadraticOut:
      return 1 - remaining * remaining;
    case Ease::ElasticOut:
      return elastic(progress, exponentOrPeriod ? exponentOrPeriod : 0.3f);
    case Ease::BackOut:
      return 1 - remaining * remaining * ((kOvershoot + 1) * remaining - kOvershoot);
    default:
      return bounce(progress);
  }
}

}  // namespace

// The enum contains groups of three: In, Out, InOut.
float eased(Ease kind, float progress, float exponentOrPeriod) {
  // Some curves miss the ends: ExponentialOut would stop at 1 - 2^-10, about 0.999.
  if (progress <= 0 || progress >= 1) return progress <= 0 ? 0 : 1;
  const int variant = int(kind) % 3;
  // SineInOut is 8, so its variant is 2 and its family is 7, SineOut.
  const Ease family = Ease(int(kind) - variant + 1);
  if (variant == 1) return easedOut(family, progress, exponentOrPeriod);
  if (variant == 0) return 1 - easedOut(family, 1 - progress, exponentOrPeriod);
  // QuadraticInOut at 0.25 gives (1 - 0.75) / 2 = 0.125, and at 0.75 gives 0.875.
  return progress < 0.5f ? (1 - easedOut(family, 1 - 2 * progress, exponentOrPeriod)) / 2
                         : (1 + easedOut(family, 2 * progress - 1, exponentOrPeriod)) / 2;
}
