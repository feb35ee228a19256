// Manages the stack of scenes, and the transition from one scene to the next.
#pragma once

#include <vector>

#include "engine/scene/Scene.h"

class SceneManager {
 public:
  // These only change the stack. Once a frame, showTopScene() displays the scene on top.
  void replace(Ref<Scene> scene, Transition transition);
  void push(Ref<Scene> scene);
  void pop();
  void clear();  // removes all scenes immediately

  Scene* current() const { return currentScene_.get(); }
  Scene* topScene() const { return scenes_.empty() ? nullptr : scenes_.back().get(); }
  bool isInTransition() const { return bool(previousScene_); }

  void advanceTransition(double seconds);
  bool showTopScene();  // returns whether it has displayed another scene
  void update(double seconds);
  void draw(Canvas& canvas);
  void resize(Size size);

 private:
  void finishTransition();
  void exitScene(Ref<Scene> scene);

  std::vector<Ref<Scene>> scenes_;
  Ref<Scene> currentScene_, previousScene_;  // the previous one is only set during a transition
  Transition nextTransition_, transition_;
  double elapsed_ = 0;
};
