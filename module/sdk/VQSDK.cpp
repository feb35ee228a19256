#include "module/sdk/VQSDK.h"

#include "engine/core/Clock.h"
#include "engine/scene/Director.h"

VQSDK::VQSDK() {
  director().onBackground.connect(this, [this] { enterBackground(); });
  director().onForeground.connect(this, [this] { enterForground(); });
}

void VQSDK::pushMsgToSceneController(const Message& message) {
  if (active_ && sceneController) sceneController(message);
}

void VQSDK::enterBackground() {
  active_ = false;
  left_ = steadySeconds();
  onEnterBackground();
}

void VQSDK::enterForground() {
  active_ = true;
  onEnterForground(steadySeconds() - left_);
}
