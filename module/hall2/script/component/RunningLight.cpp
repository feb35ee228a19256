#include "module/hall2/script/component/RunningLight.h"

#include <algorithm>
#include <random>

#include "engine/action/Actions.h"
#include "engine/scene/Node.h"
#include "module/game/sound/SoundManager.h"

namespace {

class Steps {
 public:
  void turn(Node& light, bool on) {
    const Ref<Node> kept(&light);  // its list may be filled again meanwhile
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

int anyLaps() {
  static std::minstd_rand chance{std::random_device{}()};
  return std::uniform_int_distribution(2, 3)(chance);
}

}  // namespace

double runLight(Node& screen, const LightRun& run) {
  constexpr double kBlink = 0.3;
  Steps steps;
  const auto pass = [&](const LightRun::Light& light) {
    steps.turn(*light.node, true);
    steps.rest(run.step);
    steps.turn(*light.node, false);
  };
  for (const auto& light : run.lights) light.node->setVisible(false);
  bool hasStopped = false;
  const Value won = run.won.isList() ? run.won : Value::list({run.won});
  for (size_t draw = 0; draw < won.size(); ++draw) {
    const auto stop = std::ranges::find(run.lights, won[draw], &LightRun::Light::prize);
    if (stop == run.lights.end()) continue;
    if (!std::exchange(hasStopped, true)) {
      steps.play("audio/fruit_start.mp3");
      for (int laps = run.lights.size() > 1 ? anyLaps() : 0; laps > 0; --laps)
        std::ranges::for_each(run.lights, pass);
      std::for_each(run.lights.begin(), stop, pass);
      steps.play("audio/fruit_end.mp3");
    }
    for (const bool on : {true, false, true, false}) {
      steps.turn(*stop->node, on);
      steps.rest(kBlink);
    }
    steps.turn(*stop->node, true);
    if (run.reached) steps.act([reached = run.reached, draw] { reached(draw); });
  }

  Node& show = screen.addChild(make<Node>());
  show.keep(run.prizes);
  steps.act([&show, then = run.then] {
    const Ref<Node> kept(&show);
    show.removeFromParent();
    if (then) then();
  });
  show.runAction(steps.action());
  return steps.seconds();
}
