// The stack of screens of the open game. The lobby's screens aren't in it.
//
// Changes are put into a queue. One is made per frame, after the transition of the previous one has
// ended. If the stack is empty or the app is in the background, a change is made immediately.
#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "engine/core/Scheduler.h"
#include "module/sdk/scenestack/SceneRegistry.h"

class SceneStack : public Object {
 public:
  void push(int sceneId, SceneMakers makers, Value params = {});
  void pop();
  void removeTo(int sceneId);  // goes back to this screen, and closes those above it

  // These close screens immediately, and don't show another one.
  void remove(int sceneId);
  void removeToHall();  // closes all screens

  // Passes a message to the screen in front, if the app is in the foreground.
  void dispatch(const Message& message) const;

  SceneController* getTop() const;
  bool containSceneId(int sceneId) const;
  // Whether this screen is on top and no change is waiting. Only then may it handle the back key.
  bool isInFront(const SceneController& controller) const;

 private:
  using Controllers = std::vector<Ref<SceneController>>;

  void enqueue(std::function<void()> change);
  void makeNextChange();
  static Ref<SceneBase> createScene(SceneController& controller);
  void destroy(Controllers::const_iterator controller);
  Controllers::const_iterator find(int sceneId) const;  // the lowest one with this id

  Controllers controllers_;  // from bottom to top
  std::deque<std::function<void()>> changes_;
  TimerId changeTimer_ = 0;
};

SceneStack& sceneStack();
