#include "module/sdk/scenestack/SceneBase.h"

#include "engine/core/Clock.h"
#include "engine/core/Scheduler.h"
#include "engine/draw/Picture.h"
#include "engine/scene/Director.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "module/sdk/util/VQInterface.h"

SceneBase::SceneBase(SceneController& controller)
    : controller_(&controller),
      rootView_(addChild(make<VQViewGroup>(getContentSize()))),
      lastTouchAt_(steadySeconds()) {
  constexpr double kCheckSeconds = 10, kSleepDelay = 900;

  director().addKeyListener(rootView_, [this](Key key) {
    if (key == Key::Back && sceneStack().isInFront(*controller_)) controller_->onBackPressed();
  });
  director().onInput.connect(this, [this] {
    lastTouchAt_ = steadySeconds();
    keepScreenOn(true);
  });
  schedule(
      [this] {
        if (!screenAlwaysOn && steadySeconds() - lastTouchAt_ >= kSleepDelay) keepScreenOn(false);
      },
      kCheckSeconds);
}

// Frees the pictures that only this scene has used.
SceneBase::~SceneBase() {
  scheduler().after(nullptr, 0, [] { pictures().dropUnused(); });
}

void SceneBase::keepScreenOn(bool on) {
  if (on != std::exchange(isScreenOn_, on)) vqInterface().call("keepScreenOn", {{"flag", on}});
}
