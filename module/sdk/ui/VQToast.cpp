/*
 * Queues texts with the scene that was on top when they were requested, and lets a timer show them
 * one at a time. show() only fills the queue and starts the timer if none is running. showNext()
 * does the rest at each tick, and stops the timer once the queue is empty.
 */
#include "module/sdk/ui/VQToast.h"

#include "engine/node/Actions.h"
#include "engine/scene/Director.h"
#include "engine/ui/Panel.h"
#include "module/sdk/ui/Scale9.h"
#include "module/sdk/ui/VQLabel.h"

namespace {

constexpr int kToastZOrder = 1000;  // above dialogs
constexpr const char* kFramePicture = "img/ui/toast_frame.png";

Ref<Node> newToast(std::string_view text, Color color, Size screenSize) {
  const bool isPortrait = screenSize.width < screenSize.height;
  const auto label = make<VQLabel>(VQLabel::Params{
      .text = text, .fontSize = 33, .color = color, .maxWidth = isPortrait ? 510.f : 810.f});
  const auto [width, height] = label->getContentSize();
  // The extra 90 and 45 are the borders of both sides together, so the label is placed at half of
  // them.
  const auto toast = make<Panel>(Size{width + 90, height + 45});
  toast->setBackground(kFramePicture, stretchedArea(kFramePicture));
  toast->addChild(label).setPosition(45, 22.5f);
  toast->setAnchorPoint({0.5f, 0.5f});
  return toast;
}

}  // namespace

void VQToast::show(std::string_view text, Color color) {
  Scene* scene = director().getTopScene();
  if (!scene) return;
  waitingToasts_.push_back({std::string(text), color, scene});
  if (!timer_) timer_ = scheduler().every(this, 0.3, [this] { showNext(); });
}

void VQToast::showNext() {
  if (shownToast_ && shownToast_->isRunning()) return;
  Scene* scene = director().getTopScene();
  if (!waitingToasts_.empty() && waitingToasts_.front().scene.get() != scene)
    waitingToasts_.clear();
  // The id goes back to 0, since show() starts a new timer only then.
  if (waitingToasts_.empty()) return scheduler().cancel(std::exchange(timer_, 0));

  const Size screenSize = scene->getContentSize();
  const auto toast =
      newToast(waitingToasts_.front().text, waitingToasts_.front().color, screenSize);
  waitingToasts_.pop_front();
  toast->setPosition(screenSize.width / 2, screenSize.height / 2 + 75);
  // Takes 2 seconds in all; until the toast has left the scene, showNext() returns early.
  toast->runAction(sequence(wait(1), fadeOut(1), removeSelf()));
  scene->addChild(toast, kToastZOrder);
  shownToast_ = toast;
}
