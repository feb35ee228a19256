/*
 * Keeps the stack of scenes apart from what is displayed: replace(), push() and pop() show no
 * effect until showTopScene() finds that the top differs from the current scene. It then enters
 * the new scene. In a timed transition the old scene stays in previousScene_, still updated and
 * drawn, until advanceTransition() or another switch ends it.
 */
#include "engine/scene/SceneManager.h"

#include "engine/core/Errors.h"
#include "engine/draw/Canvas.h"

void SceneManager::clear() {
  // The stack is emptied first, so that exitScene() no longer finds the displayed scenes there and
  // cleans them up.
  const auto removedScenes = std::exchange(scenes_, {});
  for (auto* scene : {&previousScene_, &currentScene_})
    if (*scene) exitScene(std::exchange(*scene, nullptr));
  for (auto& scene : removedScenes) scene->cleanup();
}

void SceneManager::replace(Ref<Scene> scene, Transition transition) {
  if (scenes_.empty()) scenes_.emplace_back();
  scenes_.back() = std::move(scene);
  nextTransition_ = transition;
}

void SceneManager::push(Ref<Scene> scene) {
  scenes_.push_back(std::move(scene));
  nextTransition_ = {};
}

void SceneManager::pop() {
  if (scenes_.size() < 2) throw ProgramError("can't remove the last scene");
  scenes_.pop_back();
  nextTransition_ = {};
}

void SceneManager::advanceTransition(double seconds) {
  elapsed_ += seconds;
  if (previousScene_ && elapsed_ >= transition_.seconds) finishTransition();
}

bool SceneManager::showTopScene() {
  if (scenes_.empty() || scenes_.back() == currentScene_) return false;
  finishTransition();  // an interrupted transition also calls finishEnter()
  auto nextScene = scenes_.back();
  auto replacedScene = std::exchange(currentScene_, nextScene);
  transition_ = nextTransition_;
  elapsed_ = 0;
  // Without a duration, the old scene exits before the new one enters. With one, both stay active,
  // and finishEnter() waits for finishTransition().
  if (replacedScene && transition_.seconds > 0)
    previousScene_ = replacedScene;
  else if (replacedScene)
    exitScene(replacedScene);
  nextScene->enter();
  if (!previousScene_) nextScene->finishEnter();
  return true;
}

void SceneManager::finishTransition() {
  if (!previousScene_) return;
  exitScene(std::exchange(previousScene_, nullptr));
  currentScene_->finishEnter();
}

// A covered scene keeps its actions; one that is not needed any more is cleaned up.
void SceneManager::exitScene(Ref<Scene> scene) {
  scene->exit();
  if (std::ranges::find(scenes_, scene) == scenes_.end()) scene->cleanup();
}

void SceneManager::update(double seconds) {
  // Loops over copies of the references, so a scene that is dropped during updateTree() lives
  // until the loop ends.
  for (auto scene : {previousScene_, currentScene_})
    if (scene) scene->updateTree(seconds);
}

void SceneManager::resize(Size size) {
  for (auto& scene : scenes_) scene->setContentSize(size);
}

void SceneManager::draw(Canvas& canvas) {
  if (!currentScene_) return;
  if (!previousScene_) return currentScene_->visit(canvas);

  const Size size = currentScene_->getContentSize();
  // Never divides by zero, as previousScene_ is only set if the duration is positive.
  const float progress = float(elapsed_ / transition_.seconds);
  if (transition_.kind == TransitionKind::Fade) {  // to black, and out of it
    (progress < 0.5f ? previousScene_ : currentScene_)->visit(canvas);
    canvas.fill({0, 0, size.width, size.height},
                Color{0, 0, 0}.faded(1 - std::abs(2 * progress - 1)));
    return;
  }
  Vec2 startOffset;  // where the new scene comes from
  switch (transition_.kind) {
    case TransitionKind::SlideInLeft:
      startOffset = {-size.width, 0};
      break;
    case TransitionKind::SlideInRight:
      startOffset = {size.width, 0};
      break;
    case TransitionKind::SlideInTop:
      startOffset = {0, size.height};
      break;
    default:
      startOffset = {0, -size.height};
  }
  const auto previousTransform = canvas.state.transform;
  const float remainingFraction = (1 - progress) * (1 - progress);  // fast at first, then slower
  auto drawAt = [&](Scene& scene, Vec2 offset) {
    canvas.state.transform = previousTransform * Affine{1, 0, 0, 1, offset.x, offset.y};
    scene.visit(canvas);
  };
  // Both scenes move edge to edge. Example: SlideInRight, width 800, progress 0.5 leaves 0.25, so
  // the old scene is at -600 and the new one at 200.
  drawAt(*previousScene_, startOffset * (remainingFraction - 1));
  drawAt(*currentScene_, startOffset * remainingFraction);
  canvas.state.transform = previousTransform;
}
