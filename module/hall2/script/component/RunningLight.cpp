#include "module/hall2/script/component/RunningLight.h"

#include <algorithm>

#include "engine/action/Actions.h"
#include "engine/scene/Node.h"
#include "module/game/sound/SoundManager.h"
#include "module/public/script/utils/Random.h"

namespace {

class Steps {
 public:
  void turn(Node& light, bool on) {
    const Ref<Node> kept(&light);  // the list may be refilled during the animation
    act([=] { kept->setVisible(on); });
  }
  void rest(double seconds) {
    steps_.push_back(wait(seconds));
    seconds_ += seconds;
  }
  void act(std::function<void()> step) { steps_.push_back(call(std::move(step))); }
  void play(const char* sound) {
    act([sound] { soundManager().playEffect(sound); });
  }

  double seconds() const { return seconds_; }
  Ref<Action> action() const { return sequence(steps_); }

 private:
  std::vector<Ref<Action>> steps_;
  double seconds_ = 0;
};

// Moves the light round and on to `stop`. The music is repeated until then.
void runTo(size_t stop, const LightRun& run, Steps& steps) {
  constexpr double kTune = 1.6;
  const size_t count = run.lights.size(),
               laps = count > 1 ? size_t(randomBetween(run.laps.first, run.laps.second)) : 0,
               way = laps * count + stop;
  double tuneEnds = 0;
  for (size_t past = 0; past < way; ++past) {
    if (steps.seconds() >= tuneEnds) {
      steps.play("audio/fruit_start.mp3");
      tuneEnds += kTune;
    }
    Node& light = *run.lights[past % count].node;
    steps.turn(light, true);
    steps.rest(run.pace ? run.pace(past, way - past - 1) : run.step);
    steps.turn(light, false);
  }
  steps.play("audio/fruit_end.mp3");
}

}  // namespace

double runLight(Node& screen, const LightRun& run) {
  constexpr double kBlink = 0.3, kAllBlinks = 12;
  constexpr int kBlinks = 4;
  Steps steps;
  for (const auto& light : run.lights) light.node->setVisible(false);
  bool hasStopped = false;
  const Value won = run.won.isList() ? run.won : Value::list({run.won});
  const double blink = std::min(kBlink, kAllBlinks / kBlinks / double(won.size()));
  for (size_t draw = 0; draw < won.size(); ++draw) {
    const auto stop = std::ranges::find(run.lights, won[draw], &LightRun::Light::prize);
    if (stop == run.lights.end()) continue;
    if (!std::exchange(hasStopped, true)) runTo(size_t(stop - run.lights.begin()), run, steps);
    for (int i = 0; i < kBlinks; ++i) {
      steps.turn(*stop->node, i % 2 == 0);
      steps.rest(blink);
    }
    steps.turn(*stop->node, true);
    if (run.reached) steps.act([reached = run.reached, draw] { reached(draw); });
  }

  Node& show = screen.addChild(make<Node>());
  show.keepUntilRemoved(run.prizes);
  steps.act([&show, then = run.then] {
    const Ref<Node> kept(&show);
    show.removeFromParent();
    if (then) then();
  });
  show.runAction(steps.action());
  return steps.seconds();
}
