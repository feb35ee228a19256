// The screens of the game in play, one upon the other; the lobby's own are not here. A screen is
// opened at once and slides back in when the one above it is closed.
//
// Changes are asked for and made one a frame, each after the transition of the one before. The
// first screen comes within the call, and so do all while the app is in the background.
#pragma once

#include <deque>
#include <functional>
#include <vector>

#include "engine/core/Scheduler.h"
#include "module/sdk/scenestack/SceneRegistry.h"

class SceneStack : public Object {
 public:
  void push(int sceneId, SceneParts parts, Value params = {});
  void pop();
  void removeTo(int sceneId);  // back to that screen; those between it and the top go at once

  // At once, and without showing another.
  void remove(int sceneId);
  void removeToHall();  // all of them

  void dispatch(const Message& message) const;  // by the screen in front, unless the app is not

  SceneController* getTop() const;
  bool containSceneId(int sceneId) const;
  // It is the top, and no change waits: it may act on the back key.
  bool isInFront(const SceneController& controller) const;

 private:
  using Controllers = std::vector<Ref<SceneController>>;

  void request(std::function<void()> change);
  void changeNext();
  static Ref<SceneBase> build(SceneController& controller);
  void destroy(Controllers::const_iterator controller);
  Controllers::const_iterator find(int sceneId) const;  // the lowest

  Controllers controllers_;  // the top last
  std::deque<std::function<void()>> waiting_;
  TimerId timer_ = 0;
};

SceneStack& sceneStack();
