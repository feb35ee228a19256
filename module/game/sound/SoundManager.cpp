#include "module/game/sound/SoundManager.h"

#include "module/public/script/utils/Settings.h"
#include "module/sdk/VQSDK.h"

namespace {

bool canPlay(const Setting<bool>& setting) { return setting.get() && vqsdk().isAppActive(); }

}  // namespace

void SoundManager::playBg(const std::string& file) {
  if (file.empty() || !canPlay(Settings::music)) return;
  audio().setMusicVolume(Settings::soundVolume.get());
  audio().playMusic(file);
}

void SoundManager::playEffect(const std::string& file) {
  if (canPlay(Settings::soundEffect)) audio().playEffect(file);
}

void SoundManager::playVoice(const std::string& file) {
  if (Settings::soundVoice.get()) playEffect(file);
}

void SoundManager::preLoadEffect(const std::vector<std::string>& files) {
  for (const std::string& file : files) audio().preload(file);
}
