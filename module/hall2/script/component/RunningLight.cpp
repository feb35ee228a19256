#include "module/hall2/script/component/RunningLight.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/scene/Node.h"
#include "module/game/sound/SoundManager.h"
#include "module/public/script/utils/Random.h"

namespace {

class Steps {
 public:
  void setLit(Node& light, bool isLit) {
    const Ref<Node> keptLight(&light);  // the list may be refilled during the animation
    addCall([=] { keptLight->setVisible(isLit); });
  }
  void pause(double seconds) {
    steps_.push_back(wait(seconds));
    seconds_ += seconds;
  }
  void addCall(std::function<void()> callback) { steps_.push_back(call(std::move(callback))); }
  void play(const char* sound) {
    addCall([sound] { soundManager().playEffect(sound); });
  }

  double seconds() const { return seconds_; }
  Ref<Action> action() const { return sequence(steps_); }

 private:
  std::vector<Ref<Action>> steps_;
  double seconds_ = 0;
};

// Moves the light round and on to `stopIndex`. The music is repeated until then.
void runTo(size_t stopIndex, const LightRun& run, Steps& steps) {
  constexpr double kTuneSeconds = 1.6;
  const size_t lightCount = run.lights.size(),
               laps = lightCount > 1 ? size_t(randomBetween(run.laps.first, run.laps.second)) : 0,
               stepCount = laps * lightCount + stopIndex;
  double tuneEndsAt = 0;
  for (size_t passed = 0; passed < stepCount; ++passed) {
    if (steps.seconds() >= tuneEndsAt) {
      steps.play("audio/fruit_start.mp3");
      tuneEndsAt += kTuneSeconds;
    }
    Node& light = *run.lights[passed % lightCount].node;
    steps.setLit(light, true);
    steps.pause(run.pace ? run.pace(passed, stepCount - passed - 1) : run.stepSeconds);
    steps.setLit(light, false);
  }
  steps.play("audio/fruit_end.mp3");
}

}  // namespace

double runLight(Node& screen, const LightRun& run) {
  constexpr double kBlinkSeconds = 0.3, kMaxBlinkSeconds = 12;
  constexpr int kBlinkCount = 4;
  Steps steps;
  for (const auto& light : run.lights) light.node->setVisible(false);
  bool hasStopped = false;
  const Value wonPrizes = run.won.isList() ? run.won : Value::list({run.won});
  const double blinkSeconds =
      std::min(kBlinkSeconds, kMaxBlinkSeconds / kBlinkCount / double(wonPrizes.size()));
  for (size_t draw = 0; draw < wonPrizes.size(); ++draw) {
    const auto wonLight = std::ranges::find(run.lights, wonPrizes[draw], &LightRun::Light::prize);
    if (wonLight == run.lights.end()) continue;
    if (!std::exchange(hasStopped, true)) runTo(size_t(wonLight - run.lights.begin()), run, steps);
    for (int i = 0; i < kBlinkCount; ++i) {
      steps.setLit(*wonLight->node, i % 2 == 0);
      steps.pause(blinkSeconds);
    }
    steps.setLit(*wonLight->node, true);
    if (run.reached) steps.addCall([reached = run.reached, draw] { reached(draw); });
  }

  Node& animation = screen.addChild(make<Node>());
  animation.keepUntilRemoved(run.prizes);
  steps.addCall([&animation, then = run.ended] {
    const Ref<Node> keptAnimation(&animation);
    animation.removeFromParent();
    if (then) then();
  });
  animation.runAction(steps.action());
  return steps.seconds();
}
