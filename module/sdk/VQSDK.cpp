#include "module/sdk/VQSDK.h"

#include "engine/core/Clock.h"
#include "engine/file/UserDefault.h"
#include "engine/scene/Director.h"
#include "engine/sound/Audio.h"

VQSDK::VQSDK() {
  director().onBackground.connect(this, [this] { enterBackground(); });
  director().onForeground.connect(this, [this] { enterForground(); });
}

void VQSDK::pushMsgToSceneController(const Message& message) {
  if (active_ && sceneController) sceneController(message);
}

void VQSDK::enterBackground() {
  active_ = false;
  audio().pauseMusic();
  audio().pauseAllEffects();
  left_ = steadySeconds();
  onEnterBackground();
}

void VQSDK::enterForground() {
  active_ = true;
  if (userDefault().getBool("sound_bg", true)) audio().resumeMusic();
  if (userDefault().getBool("sound_effect", true)) audio().resumeAllEffects();
  onEnterForground(steadySeconds() - left_);
}
