// Protects against double taps: the second tap must neither close what the first one has opened,
// nor press what has just appeared under the finger.
#pragma once

#include <functional>
#include <memory>

#include "engine/core/Clock.h"

// Wraps a click handler, so that taps within 0.35 s of this call or of the last tap do nothing. If
// a menu closes by a tap outside it, use the same wrapped handler for that mask.
inline std::function<void()> ignoreDoubleTap(std::function<void()> act) {
  constexpr double kDoubleTapSeconds = 0.35;
  const auto nextTapAllowedAt = std::make_shared<double>(steadySeconds() + kDoubleTapSeconds);
  return [nextTapAllowedAt, act = std::move(act)] {
    if (steadySeconds() < *nextTapAllowedAt) return;
    *nextTapAllowedAt = steadySeconds() + kDoubleTapSeconds;
    act();
  };
}
