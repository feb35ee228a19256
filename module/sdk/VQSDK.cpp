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
  foregroundChangedAt_ = steadySeconds();
  onEnterBackground();
}

void VQSDK::enterForground() {
  isActive_ = true;
  if (Settings::isMusicOn.get()) audio().resumeMusic();
  if (Settings::areSoundEffectsOn.get()) audio().resumeAllEffects();
  const double secondsAway = steadySeconds() - foregroundChangedAt_;
  foregroundChangedAt_ = steadySeconds();
  onEnterForground(secondsAway);
}

double VQSDK::secondsInForeground() const {
  return isActive_ ? steadySeconds() - foregroundChangedAt_ : 0;
}
