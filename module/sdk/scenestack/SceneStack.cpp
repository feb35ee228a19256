#include "module/sdk/scenestack/SceneStack.h"

#include <algorithm>

#include "engine/scene/Director.h"
#include "module/public/script/utils/ScreenFit.h"
#include "module/sdk/VQSDK.h"

void SceneStack::dispatch(const Message& message) const {
  SceneController* top = getTop();
  if (vqsdk().isAppActive() && top && top->getScene()) top->handleMsg(message);
}

SceneController* SceneStack::getTop() const {
  return controllers_.empty() ? nullptr : controllers_.back().get();
}

SceneStack::Controllers::const_iterator SceneStack::find(int sceneId) const {
  return std::ranges::find(controllers_, sceneId, &SceneController::sceneId_);
}

bool SceneStack::containSceneId(int sceneId) const { return find(sceneId) != controllers_.end(); }

bool SceneStack::isInFront(const SceneController& controller) const {
  return getTop() == &controller && waiting_.empty();
}

// --- The queue of changes ---

void SceneStack::request(std::function<void()> change) {
  waiting_.push_back(std::move(change));
  if (controllers_.empty() || !vqsdk().isAppActive()) return changeNext();
  if (timer_) return;
  timer_ = scheduler().everyFrame(this, [this](double) {
    if (waiting_.empty())
      scheduler().cancel(std::exchange(timer_, 0));
    else if (!director().isInTransition())
      changeNext();
  });
}

void SceneStack::changeNext() {
  const auto change = std::move(waiting_.front());
  waiting_.pop_front();
  change();
}

// Creates the new scene before it changes the stack. If that fails, the stack stays as it was.
void SceneStack::push(int sceneId, SceneParts parts, Value params) {
  request([=, this] {
    const Ref<SceneController> next = parts.controller(params);
    next->sceneId_ = sceneId;
    next->makeScene_ = parts.scene;
    const Ref<SceneBase> scene = build(*next);
    if (SceneController* covered = getTop()) {
      if (covered->passage_)
        destroy(controllers_.end() - 1);
      else
        covered->onPause();
    }
    controllers_.push_back(next);
    director().replaceScene(scene);
    next->onResume();
  });
}

void SceneStack::pop() {
  if (controllers_.empty()) return;
  request([this, top = controllers_.back()] {
    if (top != getTop()) return;  // another screen was opened meanwhile, or this one was closed
    if (controllers_.size() < 2) return destroy(controllers_.begin());
    const Ref<SceneController> next = *(controllers_.end() - 2);
    const Ref<SceneBase> scene = build(*next);
    destroy(controllers_.end() - 1);
    constexpr double kSlide = 0.3;
    director().replaceScene(
        scene, next->defaultTransition_ ? Transition::named("slideinl", kSlide) : Transition());
    next->onResume();
  });
}

void SceneStack::removeTo(int sceneId) {
  waiting_.clear();
  const auto found = find(sceneId);
  if (found == controllers_.end() || found->get() == getTop()) return;
  const Ref<SceneController> target = *found;
  while ((controllers_.end() - 2)->get() != target.get()) destroy(controllers_.end() - 2);
  pop();
}

void SceneStack::remove(int sceneId) {
  if (const auto found = find(sceneId); found != controllers_.end()) destroy(found);
}

void SceneStack::removeToHall() {
  waiting_.clear();
  while (!controllers_.empty()) destroy(controllers_.begin());
}

Ref<SceneBase> SceneStack::build(SceneController& controller) {
  fitScreen();  // the player may have resized the window
  const Ref<SceneBase> scene = controller.makeScene_(controller);
  controller.scene_ = scene;
  scene->initView();
  return scene;
}

// The controller is removed even if its hooks throw.
void SceneStack::destroy(Controllers::const_iterator controller) {
  const Ref<SceneController> gone = *controller;
  const bool wasInFront = gone == getTop();
  controllers_.erase(controller);
  guarded([&] {
    if (wasInFront) gone->onPause();
    gone->onDestory();
  });
}
