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
  active_ = false;
  audio().pauseMusic();
  audio().pauseAllEffects();
  since_ = steadySeconds();
  onEnterBackground();
}

void VQSDK::enterForground() {
  active_ = true;
  if (Settings::soundBg.get()) audio().resumeMusic();
  if (Settings::soundEffect.get()) audio().resumeAllEffects();
  const double away = steadySeconds() - since_;
  since_ = steadySeconds();
  onEnterForground(away);
}

double VQSDK::secondsActive() const { return active_ ? steadySeconds() - since_ : 0; }
