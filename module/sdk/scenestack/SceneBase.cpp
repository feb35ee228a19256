/*
 * Passes the back key to the controller while its screen is in front. Each input stores its time
 * and keeps the display on. A repeated check lets it go off after a long pause.
 */
#include "module/sdk/scenestack/SceneBase.h"

#include "engine/core/Clock.h"
#include "engine/core/Scheduler.h"
#include "engine/draw/Picture.h"
#include "engine/scene/Director.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "module/sdk/util/VQInterface.h"

SceneBase::SceneBase(SceneController& controller)
    : SceneControllerOwner{Ref<SceneController>(&controller)},
      rootView_(addChild(make<VQViewGroup>(getContentSize()))),
      lastInputAt_(steadySeconds()) {
  constexpr double kScreenOffCheckSeconds = 10, kScreenOffDelay = 900;

  director().addKeyListener(rootView_, [this](Key key) {
    if (key == Key::Back && sceneStack().isInFront(*controller_)) controller_->onBackPressed();
  });
  director().onInput.connect(this, [this] {
    lastInputAt_ = steadySeconds();
    keepScreenOn(true);
  });
  schedule(
      [this] {
        if (!isScreenAlwaysOn && steadySeconds() - lastInputAt_ >= kScreenOffDelay)
          keepScreenOn(false);
      },
      kScreenOffCheckSeconds);
}

// Frees the pictures that only this scene has used.
SceneBase::~SceneBase() {
  // The nodes of the scene still exist here, so the pictures are dropped later, by the scheduler.
  scheduler().after(nullptr, 0, [] { pictures().dropUnused(); });
}

void SceneBase::keepScreenOn(bool on) {
  // Inputs are frequent, so the host is called only when the state changes.
  if (on != std::exchange(isScreenKeptOn_, on)) vqInterface().call("keepScreenOn", {{"flag", on}});
}
