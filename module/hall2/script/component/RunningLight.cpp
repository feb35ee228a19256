/*
 * Builds the whole animation of a draw as one sequence of steps and then starts it on a node of
 * its own. runLight() first adds the run to the first won prize that has a light, then the
 * blinking of each won prize in turn. The steps gather their total duration while they are added,
 * which times the repeated music and gives the return value. Lights are switched by callbacks
 * between pauses, so the order in which steps are added is the order on the screen.
 */
#include "module/hall2/script/component/RunningLight.h"

#include <algorithm>

#include "engine/node/Actions.h"
#include "engine/node/Node.h"
#include "module/game/sound/SoundManager.h"
#include "module/public/script/utils/Random.h"

namespace {

class AnimationSteps {
 public:
  void addLightChange(Node& light, bool isLit) {
    const Ref<Node> keptLight(&light);  // the list may be refilled during the animation
    addCall([=] { keptLight->setVisible(isLit); });
  }
  void addPause(double seconds) {
    steps_.push_back(wait(seconds));
    // Only pauses count towards the duration; calls and sounds take no time in the sequence.
    totalSeconds_ += seconds;
  }
  void addCall(std::function<void()> callback) { steps_.push_back(call(std::move(callback))); }
  void addSound(const char* sound) {
    addCall([sound] { soundManager().playEffect(sound); });
  }

  double totalSeconds() const { return totalSeconds_; }
  Ref<Action> action() const { return sequence(steps_); }

 private:
  std::vector<Ref<Action>> steps_;
  double totalSeconds_ = 0;
};

// Moves the light round and on to `stopIndex`. The music is repeated until then.
void addRunTo(size_t stopIndex, const LightRun& run, AnimationSteps& steps) {
  constexpr double kTuneSeconds = 1.6;
  // With 12 lights, 2 laps and the stop index 5, there are 29 steps. The last one lights index 4,
  // and the blinking then begins at 5. A single light has no laps and only blinks.
  const size_t lightCount = run.lights.size(),
               lapCount =
                   lightCount > 1
                       ? size_t(randomBetween(run.minAndMaxLaps.first, run.minAndMaxLaps.second))
                       : 0,
               stepCount = lapCount * lightCount + stopIndex;
  double tuneEndsAt = 0;
  for (size_t passedCount = 0; passedCount < stepCount; ++passedCount) {
    if (steps.totalSeconds() >= tuneEndsAt) {
      steps.addSound("audio/fruit_start.mp3");
      tuneEndsAt += kTuneSeconds;
    }
    Node& light = *run.lights[passedCount % lightCount].node;
    steps.addLightChange(light, true);
    // In a run of 29 steps, the first gets the counts 0 and 28, the last 28 and 0.
    steps.addPause(run.calculateStepSeconds
                       ? run.calculateStepSeconds(passedCount, stepCount - passedCount - 1)
                       : run.stepSeconds);
    steps.addLightChange(light, false);
  }
  steps.addSound("audio/fruit_end.mp3");
}

}  // namespace

double runLight(Node& screen, const LightRun& run) {
  constexpr double kBlinkStepSeconds = 0.3, kMaxTotalBlinkSeconds = 12;
  constexpr int kBlinkStepCount = 4;
  AnimationSteps steps;
  for (const auto& light : run.lights) light.node->setVisible(false);
  bool hasReachedFirstPrize = false;
  const Value wonPrizeNumberList =
      run.wonPrizeIds.isList() ? run.wonPrizeIds : Value::list({run.wonPrizeIds});
  // Up to ten prizes blink at the usual speed. With 20, a step lasts 12 / 4 / 20 = 0.15 seconds,
  // so that all the blinking takes 12 seconds.
  const double blinkStepSeconds =
      std::min(kBlinkStepSeconds,
               kMaxTotalBlinkSeconds / kBlinkStepCount / double(wonPrizeNumberList.size()));
  for (size_t drawIndex = 0; drawIndex < wonPrizeNumberList.size(); ++drawIndex) {
    const auto wonLight =
        std::ranges::find(run.lights, wonPrizeNumberList[drawIndex], &LightRun::Light::prizeId);
    // An id without a light is skipped, but its draw still counts, so `drawIndex` stays the
    // position in the list of won prizes.
    if (wonLight == run.lights.end()) continue;
    if (!std::exchange(hasReachedFirstPrize, true))
      addRunTo(size_t(wonLight - run.lights.begin()), run, steps);
    for (int i = 0; i < kBlinkStepCount; ++i) {
      steps.addLightChange(*wonLight->node, i % 2 == 0);
      steps.addPause(blinkStepSeconds);
    }
    // The four blink steps end with the light off, so it is switched on again to stay lit.
    steps.addLightChange(*wonLight->node, true);
    if (run.onPrizeLit)
      steps.addCall([onPrizeLit = run.onPrizeLit, drawIndex] { onPrizeLit(drawIndex); });
  }

  Node& animation = screen.addChild(make<Node>());
  animation.keepUntilRemoved(run.heldBackPrizes);
  steps.addCall([&animation, onEnded = run.onEnded] {
    // Removing the node could destroy it while its own action runs this callback. The reference
    // keeps it until `onEnded` has returned.
    const Ref<Node> keptAnimation(&animation);
    animation.removeFromParent();
    if (onEnded) onEnded();
  });
  animation.runAction(steps.action());
  return steps.totalSeconds();
}
