#include "module/hall2/script/component/RunningLight.h"

#include "engine/action/Actions.h"

namespace {

void flash(std::vector<Ref<Action>>& steps, Node& light, double seconds) {
  const Ref<Node> kept(&light);  // its list may be filled again meanwhile
  steps.push_back(call([kept] { kept->setVisible(true); }));
  steps.push_back(wait(seconds));
  steps.push_back(call([kept] { kept->setVisible(false); }));
}

}  // namespace

void runLight(Node& owner, const std::vector<Node*>& lights, size_t stop,
              std::function<void()> then, int laps) {
  constexpr double kStep = 0.1, kBlink = 0.5;
  std::vector<Ref<Action>> steps;
  for (int lap = 0; lights.size() > 1 && lap < laps; ++lap)
    for (Node* light : lights) flash(steps, *light, kStep);
  for (size_t i = 0; i < stop; ++i) flash(steps, *lights[i], kStep);
  for (int blink = 0; blink < 2; ++blink) {
    flash(steps, *lights[stop], kBlink);
    steps.push_back(wait(kBlink));
  }
  steps.push_back(call(std::move(then)));
  owner.runAction(sequence(std::move(steps)));
}
