#include "module/hall2/script/component/Wheel.h"

#include <cmath>

#include "engine/action/Actions.h"
#include "engine/scene/Node.h"

double turnWheel(Node& wheel, float rest, std::function<void()> then, int seconds) {
  const float rounds = 3 * 360 * float(seconds);
  const float from = std::fmod(wheel.getRotation(), 360.f);
  wheel.setRotation(from);
  wheel.runAction(sequence(ease(Ease::ExponentialInOut, rotateBy(seconds, rounds + rest - from)),
                           call(std::move(then))));
  return seconds;
}
