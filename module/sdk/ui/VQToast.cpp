#include "module/sdk/ui/VQToast.h"

#include "engine/action/Actions.h"
#include "engine/scene/Director.h"
#include "engine/ui/Panel.h"
#include "module/sdk/ui/Scale9.h"
#include "module/sdk/ui/VQLabel.h"

namespace {

constexpr int kOrder = 1000;  // above dialogs
constexpr const char* kFrame = "img/ui/toast_frame.png";

Ref<Node> plate(std::string_view text, Color color) {
  const auto label =
      make<VQLabel>(VQLabel::Params{.text = text, .fontSize = 33, .color = color, .maxWidth = 810});
  const auto [width, height] = label->getContentSize();
  const auto plate = make<Panel>(Size{width + 90, height + 45});
  plate->setBackground(kFrame, scale9(kFrame));
  plate->addChild(label).setPosition(45, 22.5f);
  plate->setAnchorPoint({0.5f, 0.5f});
  return plate;
}

}  // namespace

void VQToast::show(std::string_view text, Color color) {
  Scene* scene = director().getComingScene();
  if (!scene) return;
  waiting_.push_back({std::string(text), color, scene});
  if (!timer_) timer_ = scheduler().every(this, 0.3, [this] { next(); });
}

void VQToast::next() {
  if (shown_ && shown_->isRunning()) return;
  Scene* scene = director().getComingScene();
  if (!waiting_.empty() && waiting_.front().scene.get() != scene) waiting_.clear();
  if (waiting_.empty()) return scheduler().cancel(std::exchange(timer_, 0));

  const auto toast = plate(waiting_.front().text, waiting_.front().color);
  waiting_.pop_front();
  toast->setPosition(scene->getContentSize().width / 2, scene->getContentSize().height / 2 + 75);
  toast->runAction(sequence(wait(1), fadeOut(1), removeSelf()));
  scene->addChild(toast, kOrder);
  shown_ = toast;
}
