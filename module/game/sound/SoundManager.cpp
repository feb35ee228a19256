#include "module/game/sound/SoundManager.h"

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

void SoundManager::playEffect(const std::string& file) {
  if (canPlay(Settings::areSoundEffectsOn)) audio().playEffect(file);
}

void SoundManager::playVoice(const std::string& file) {
  if (Settings::areVoicesOn.get()) playEffect(file);
}

void SoundManager::preLoadEffect(const std::vector<std::string>& files) {
  for (const std::string& file : files) audio().preload(file);
}
