#include "module/game/sound/SoundManager.h"

#include "engine/file/UserDefault.h"
#include "module/sdk/VQSDK.h"

namespace {

bool isHeard(const char* setting) {
  return userDefault().getBool(setting, true) && vqsdk().isAppActive();
}

}  // namespace

void SoundManager::playBg(const std::string& file) {
  if (!file.empty() && isHeard("sound_bg")) audio().playMusic(file);
}

void SoundManager::resumeBg() {
  if (isHeard("sound_bg")) audio().resumeMusic();
}

EffectId SoundManager::playEffect(const std::string& file) {
  return isHeard("sound_effect") ? audio().playEffect(file) : 0;
}

void SoundManager::preLoadEffect(const std::vector<std::string>& files) {
  for (const std::string& file : files) audio().preload(file);
}

void SoundManager::unloadEffect(const std::vector<std::string>& files) {
  for (const std::string& file : files) audio().unload(file);
}
