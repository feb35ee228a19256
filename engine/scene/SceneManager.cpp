#include "engine/scene/SceneManager.h"

#include "engine/core/Errors.h"
#include "engine/draw/Canvas.h"

void SceneManager::clear() {
  const auto covered = std::exchange(scenes_, {});
  for (auto* scene : {&leaving_, &shown_})
    if (*scene) leave(std::exchange(*scene, nullptr));
  for (auto& scene : covered) scene->cleanup();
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

void SceneManager::moveTransition(double seconds) {
  elapsed_ += seconds;
  if (leaving_ && elapsed_ >= transition_.seconds) finishTransition();
}

bool SceneManager::changeScene() {
  if (scenes_.empty() || scenes_.back() == shown_) return false;
  finishTransition();  // an interrupted transition also calls enterFinished()
  auto next = scenes_.back();
  auto last = std::exchange(shown_, next);
  transition_ = nextTransition_;
  elapsed_ = 0;
  if (last && transition_.seconds > 0)
    leaving_ = last;
  else if (last)
    leave(last);
  next->enter();
  if (!leaving_) next->enterFinished();
  return true;
}

void SceneManager::finishTransition() {
  if (!leaving_) return;
  leave(std::exchange(leaving_, nullptr));
  shown_->enterFinished();
}

// A covered scene keeps its actions; one that is not needed any more is cleaned up.
void SceneManager::leave(Ref<Scene> scene) {
  scene->exit();
  if (std::ranges::find(scenes_, scene) == scenes_.end()) scene->cleanup();
}

void SceneManager::update(double seconds) {
  for (auto scene : {leaving_, shown_})
    if (scene) scene->updateTree(seconds);
}

void SceneManager::resize(Size size) {
  for (auto& scene : scenes_) scene->setContentSize(size);
}

void SceneManager::draw(Canvas& canvas) {
  if (!shown_) return;
  if (!leaving_) return shown_->visit(canvas);

  const Size size = shown_->getContentSize();
  const float part = float(elapsed_ / transition_.seconds);
  if (transition_.kind == TransitionKind::Fade) {  // to black, and out of it
    (part < 0.5f ? leaving_ : shown_)->visit(canvas);
    canvas.fill({0, 0, size.width, size.height}, Color{0, 0, 0}.faded(1 - std::abs(2 * part - 1)));
    return;
  }
  Vec2 side;  // where the new scene comes from
  switch (transition_.kind) {
    case TransitionKind::SlideInLeft:
      side = {-size.width, 0};
      break;
    case TransitionKind::SlideInRight:
      side = {size.width, 0};
      break;
    case TransitionKind::SlideInTop:
      side = {0, size.height};
      break;
    default:
      side = {0, -size.height};
  }
  const auto map = canvas.state.transform;
  const float rest = (1 - part) * (1 - part);  // fast at first, then slower
  auto drawAt = [&](Scene& scene, Vec2 place) {
    canvas.state.transform = map * Affine{1, 0, 0, 1, place.x, place.y};
    scene.visit(canvas);
  };
  drawAt(*leaving_, side * (rest - 1));
  drawAt(*shown_, side * rest);
  canvas.state.transform = map;
}
