// The base class for the controllers of a game's screens. A controller exists while its screen is
// on the SceneStack. Its scene exists only while no other screen covers it: when the player comes
// back, a new scene is created.
#pragma once

#include <functional>

#include "module/sdk/Message.h"

class SceneBase;

class SceneController : public Object {
 public:
  explicit SceneController(const Value& params) : params_(params) {}

  int getSceneId() const { return sceneId_; }
  SceneBase* getScene() const { return scene_.get(); }

  // Hooks. By default they do nothing.
  virtual void onResume() {}            // the screen is in front (again), its new scene is created
  virtual void onSceneEnter() {}        // the scene becomes visible
  virtual void onSceneEnterFinish() {}  // the transition to the scene has ended
  virtual void onPause() {}             // it is covered or closes; the scene still exists
  virtual void onDestory() {}           // the screen was closed

  virtual void onBackPressed();              // closes the screen
  virtual void handleMsg(const Message&) {}  // a message from the server, the lobby or the device

 protected:
  const Value& params() const { return params_; }  // what it was opened with

  // If false, the screen doesn't slide in from the left when the player comes back to it.
  void setDefaultTransition(bool on) { slidesInOnReturn_ = on; }
  // The next screen replaces this one instead of covering it. For loading screens.
  void setReplacedByNext() { isReplacedByNext_ = true; }

 private:
  friend class SceneStack;

  const Value params_;
  int sceneId_ = 0;
  std::function<Ref<SceneBase>(SceneController&)> makeScene_;
  Weak<SceneBase> scene_;
  bool slidesInOnReturn_ = true, isReplacedByNext_ = false;
};
