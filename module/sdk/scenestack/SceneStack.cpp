/*
 * Opens and closes screens through a queue of functions. push() and pop() only enqueue their work,
 * so it looks at the stack again when it runs. To show a screen, it creates the scene, updates
 * controllers_, gives the scene to the director and then calls onResume(). The other methods
 * change the stack directly, but removeTo() leaves its last step to pop().
 */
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
  return getTop() == &controller && changes_.empty();
}

// --- The queue of changes ---

void SceneStack::enqueue(std::function<void()> change) {
  changes_.push_back(std::move(change));
  if (controllers_.empty() || !vqsdk().isAppActive()) return makeNextChange();
  if (changeTimer_) return;
  // The timer runs until it finds the queue empty. Then it cancels itself and resets changeTimer_,
  // so the next enqueue() can start a new one.
  changeTimer_ = scheduler().everyFrame(this, [this](double) {
    if (changes_.empty())
      scheduler().cancel(std::exchange(changeTimer_, 0));
    else if (!director().isInTransition())
      makeNextChange();
  });
}

void SceneStack::makeNextChange() {
  // Taken off the queue before it runs, so a change that throws isn't repeated.
  const auto change = std::move(changes_.front());
  changes_.pop_front();
  change();
}

// Creates the new scene before it changes the stack. If that fails, the stack stays as it was.
void SceneStack::push(int sceneId, SceneMakers makers, Value params) {
  enqueue([=, this] {
    const Ref<SceneController> nextController = makers.makeController(params);
    nextController->sceneId_ = sceneId;
    nextController->makeScene_ = makers.makeScene;
    const Ref<SceneBase> scene = createScene(*nextController);
    if (SceneController* previousController = getTop()) {
      // destroy() calls onPause() itself for the screen in front, so either way it is called once.
      if (previousController->isReplacedByNext_)
        destroy(controllers_.end() - 1);
      else
        previousController->onPause();
    }
    controllers_.push_back(nextController);
    director().replaceScene(scene);
    nextController->onResume();
  });
}

void SceneStack::pop() {
  if (controllers_.empty()) return;
  // If pop() is called twice before the change is made, both capture the same screen, and the
  // second change closes nothing more.
  enqueue([this, top = controllers_.back()] {
    if (top != getTop()) return;  // another screen was opened meanwhile, or this one was closed
    if (controllers_.size() < 2) return destroy(controllers_.begin());
    const Ref<SceneController> coveredController = *(controllers_.end() - 2);
    const Ref<SceneBase> scene = createScene(*coveredController);
    destroy(controllers_.end() - 1);
    constexpr double kSlideSeconds = 0.3;
    director().replaceScene(scene, coveredController->slidesInOnReturn_
                                       ? Transition::named("slideinl", kSlideSeconds)
                                       : Transition());
    coveredController->onResume();
  });
}

// With the screens A, B, C and D, going back to B destroys C at once, and pop() then closes D and
// shows B. Waiting changes are dropped even if the screen isn't found.
void SceneStack::removeTo(int sceneId) {
  changes_.clear();
  const auto found = find(sceneId);
  if (found == controllers_.end() || found->get() == getTop()) return;
  const Ref<SceneController> targetController = *found;
  while ((controllers_.end() - 2)->get() != targetController.get()) destroy(controllers_.end() - 2);
  pop();
}

void SceneStack::remove(int sceneId) {
  if (const auto found = find(sceneId); found != controllers_.end()) destroy(found);
}

void SceneStack::removeToHall() {
  // From the bottom up, only the last screen is in front when it is destroyed, so the covered ones
  // don't get another onPause().
  changes_.clear();
  while (!controllers_.empty()) destroy(controllers_.begin());
}

Ref<SceneBase> SceneStack::createScene(SceneController& controller) {
  fitScreen();  // the player may have resized the window
  const Ref<SceneBase> scene = controller.makeScene_(controller);
  // Set before initView(), so getScene() already works while the views are created.
  controller.scene_ = scene;
  scene->initView();
  return scene;
}

// The controller is removed even if its hooks throw.
void SceneStack::destroy(Controllers::const_iterator controller) {
  // Keeps the controller alive for its hooks after it is erased.
  const Ref<SceneController> removedController = *controller;
  const bool wasInFront = removedController == getTop();
  controllers_.erase(controller);
  runAndReportErrors([&] {
    if (wasInFront) removedController->onPause();
    removedController->onDestory();
  });
}
