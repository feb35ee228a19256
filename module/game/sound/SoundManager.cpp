/*
 * Checks the switches and the app state each time a sound starts. Changing a setting therefore
 * doesn't stop what is already playing.
 */
#include "module/game/sound/SoundManager.h"

#include "module/public/script/mvc/ViewBase.h"
#include "module/public/script/utils/Settings.h"
#include "module/sdk/VQSDK.h"

namespace {

bool canPlay(const Setting<bool>& setting) { return setting.get() && vqsdk().isAppActive(); }

}  // namespace

void SoundManager::playBg(const std::string& file) {
  if (file.empty() || !canPlay(Settings::isMusicOn)) return;
  audio().setMusicVolume(Settings::musicVolume.get());
  audio().playMusic(file);
}

EffectId SoundManager::playEffect(const std::string& file) {
  return canPlay(Settings::areSoundEffectsOn) ? audio().playEffect(file) : 0;
}

void SoundManager::playOpeningSound(ViewBase& window, const std::string& file, double delay) {
  window.performWithDelay(
      [this, &window, file] {
        // The capture starts the sound and keeps its id, so that the listener stops this sound and
        // no other.
        window.onClose.connect(&window, [sound = playEffect(file)] { audio().stopEffect(sound); });
      },
      delay);
}

void SoundManager::playVoice(const std::string& file) {
  // playEffect() checks its own switch as well, so a voice needs both switches on.
  if (Settings::areVoicesOn.get()) playEffect(file);
}

void SoundManager::preLoadEffect(const std::vector<std::string>& files) {
  for (const std::string& file : files) audio().preload(file);
}
