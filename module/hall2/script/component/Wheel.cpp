/*
 * Spins a wheel through whole turns to a given angle in one eased action, then calls back.
 */
#include "module/hall2/script/component/Wheel.h"

#include <cmath>

#include "engine/node/Actions.h"
#include "engine/node/Node.h"

double turnWheel(Node& wheel, float stopAngle, std::function<void()> onStopped, int totalSeconds) {
  const float fullTurnsAngle = 3 * 360 * float(totalSeconds);
  // Subtracted below, so that the wheel stops at `stopAngle` from any position. From 90 to -60 in
  // 5 seconds it turns by 5400 - 60 - 90 = 5250 and ends at 5340, which is 15 turns less 60
  // degrees.
  const float startAngle = std::fmod(wheel.getRotation(), 360.f);
  wheel.setRotation(startAngle);
  wheel.runAction(sequence(
      ease(Ease::ExponentialInOut, rotateBy(totalSeconds, fullTurnsAngle + stopAngle - startAngle)),
      call(std::move(onStopped))));
  return totalSeconds;
}
