// What stands behind a screen of a game. It lives as long as the screen is on the stack; its scene
// is there only while no other screen covers it, and is made anew when the player comes back.
#pragma once

#include <functional>

#include "module/sdk/message/Message.h"

class SceneBase;

class SceneController : public Object {
 public:
  explicit SceneController(const Value& params) : params_(params) {}

  int getSceneId() const { return sceneId_; }
  SceneBase* getScene() const { return scene_.get(); }

  // The hooks of a life on the stack; the base does nothing in them.
  virtual void onResume() {}            // in front, first or again: its new scene is built
  virtual void onSceneEnter() {}        // that scene is shown from now on,
  virtual void onSceneEnterFinish() {}  // and no transition runs any more
  virtual void onPause() {}             // no longer in front; the scene is still there
  virtual void onDestory() {}           // off the stack for good

  virtual void onBackPressed();              // leaves the screen
  virtual void handleMsg(const Message&) {}  // what the server or the lobby has to tell

 protected:
  const Value& params() const { return params_; }  // what it was opened with

  // Coming back to the screen slides it in from the left, unless this is switched off.
  void setDefaultTransition(bool on) { defaultTransition_ = on; }
  // A screen that one only passes through: the next one takes its place.
  void setPassage() { passage_ = true; }

 private:
  friend class SceneStack;

  const Value params_;
  int sceneId_ = 0;
  std::function<Ref<SceneBase>(SceneController&)> makeScene_;
  Weak<SceneBase> scene_;
  bool defaultTransition_ = true, passage_ = false;
};
