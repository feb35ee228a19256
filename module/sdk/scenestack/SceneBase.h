// The scene of a game's screen, with a root node for its views. It keeps the display on while the
// player is active. It also keeps its controller alive, so nodes in the scene can always use it.
#pragma once

#include "engine/scene/Scene.h"
#include "module/sdk/scenestack/SceneController.h"
#include "module/sdk/ui/VQViewGroup.h"

// A base class, so that the controller is deleted after the nodes of the scene.
struct SceneControllerOwner {
  const Ref<SceneController> controller_;
};

class SceneBase : private SceneControllerOwner, public Scene {
 public:
  explicit SceneBase(SceneController& controller);
  ~SceneBase() override;

  virtual void initView() {}  // creates the views; called once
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

  VQViewGroup& rootView_;
  double lastInputAt_;  // steady clock
  bool isScreenKeptOn_ = true;
};
