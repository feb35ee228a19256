#include "module/hall2/script/component/Wheel.h"

#include <cmath>

#include "engine/action/Actions.h"
#include "engine/scene/Node.h"

double turnWheel(Node& wheel, float rest, std::function<void()> then) {
  constexpr float kRounds = 15 * 360;
  constexpr double kSeconds = 5;
  const float from = std::fmod(wheel.getRotation(), 360.f);
  wheel.setRotation(from);
  wheel.runAction(sequence(ease(Ease::ExponentialInOut, rotateBy(kSeconds, kRounds + rest - from)),
                           call(std::move(then))));
  return kSeconds;
}
