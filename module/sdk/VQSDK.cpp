#include "module/sdk/VQSDK.h"

#include "engine/core/Clock.h"
#include "engine/scene/Director.h"
#include "engine/sound/Audio.h"
#include "module/public/script/utils/Settings.h"

VQSDK::VQSDK() {
  director().onBackground.connect(this, [this] { enterBackground(); });
  director().onForeground.connect(this, [this] { enterForground(); });
}

void VQSDK::enterBackground() {
  isActive_ = false;
  audio().pauseMusic();
  audio().pauseAllEffects();
  changedAt_ = steadySeconds();
  onEnterBackground();
}

void VQSDK::enterForground() {
  isActive_ = true;
  if (Settings::music.get()) audio().resumeMusic();
  if (Settings::soundEffect.get()) audio().resumeAllEffects();
  const double secondsAway = steadySeconds() - changedAt_;
  changedAt_ = steadySeconds();
  onEnterForground(secondsAway);
}

double VQSDK::secondsActive() const { return isActive_ ? steadySeconds() - changedAt_ : 0; }
