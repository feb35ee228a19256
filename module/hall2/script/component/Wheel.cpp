#include "module/hall2/script/component/Wheel.h"

#include <cmath>

#include "engine/action/Actions.h"
#include "engine/scene/Node.h"

double turnWheel(Node& wheel, float stopAngle, std::function<void()> stopped, int seconds) {
  const float fullTurns = 3 * 360 * float(seconds);
  const float startAngle = std::fmod(wheel.getRotation(), 360.f);
  wheel.setRotation(startAngle);
  wheel.runAction(
      sequence(ease(Ease::ExponentialInOut, rotateBy(seconds, fullTurns + stopAngle - startAngle)),
               call(std::move(stopped))));
  return seconds;
}
