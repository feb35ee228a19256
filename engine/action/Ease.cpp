#include <cmath>
#include <numbers>

#include "engine/action/Actions.h"

namespace {

constexpr float kPi = std::numbers::pi_v<float>;

float bounce(float t) {
  constexpr float kHeight = 7.5625f;
  if (t < 1 / 2.75f) return kHeight * t * t;
  const float middle = t < 2 / 2.75f ? 1.5f : t < 2.5f / 2.75f ? 2.25f : 2.625f;
  const float height = t < 2 / 2.75f ? 0.75f : t < 2.5f / 2.75f ? 0.9375f : 0.984375f;
  t -= middle / 2.75f;
  return kHeight * t * t + height;
}

float elastic(float t, float period) {  // the Out variant
  return std::pow(2.f, -10 * t) * std::sin((t - period / 4) * 2 * kPi / period) + 1;
}

// The Out variant of each family: fast at first, then slower. The other two are derived from it.
float out(Ease family, float t, float rate) {
  constexpr float kBack = 1.70158f;
  const float rest = 1 - t;
  switch (family) {
    case Ease::Out:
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
      return 1 - rest * rest * ((kBack + 1) * rest - kBack);
    default:
      return bounce(t);
  }
}

}  // namespace

// The enum contains groups of three: In, Out, InOut.
float eased(Ease kind, float part, float rate) {
  if (part <= 0 || part >= 1) return part <= 0 ? 0 : 1;
  const int way = int(kind) % 3;
  const Ease family = Ease(int(kind) - way + 1);
  if (way == 1) return out(family, part, rate);
  if (way == 0) return 1 - out(family, 1 - part, rate);
  return part < 0.5f ? (1 - out(family, 1 - 2 * part, rate)) / 2
                     : (1 + out(family, 2 * part - 1, rate)) / 2;
}
