// The scene of a game's screen: a group that holds its views, and the host's screen that is kept
// lit while somebody plays. It keeps its controller alive, so whatever is in it may ask that one to
// the end.
#pragma once

#include "engine/scene/Scene.h"
#include "module/sdk/scenestack/SceneController.h"
#include "module/sdk/ui/VQViewGroup.h"

class SceneBase : public Scene {
 public:
  explicit SceneBase(SceneController& controller);
  ~SceneBase() override;

  virtual void initView() {}  // puts in what the screen shows; called once
  VQViewGroup& getRootView() const { return rootView_; }

 protected:
  template <class Controller = SceneController>
  Controller& controller() const {
    return dynamic_cast<Controller&>(*controller_);
  }
  void onEnter() override { controller_->onSceneEnter(); }
  void onEnterTransitionFinish() override { controller_->onSceneEnterFinish(); }

 private:
  void keepScreenOn(bool on);

  const Ref<SceneController> controller_;
  VQViewGroup& rootView_;
  double lastTouch_;  // by the steady clock
  bool screenOn_ = true;
};
