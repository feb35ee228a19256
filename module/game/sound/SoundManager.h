// Music and sounds of the games. They are heard while the player has them switched on and the app
// is in front.
#pragma once

#include <string>
#include <vector>

#include "engine/sound/Audio.h"

class SoundManager {
 public:
  void playBg(const std::string& file);  // music, over and over
  void stopBg() { audio().stopMusic(); }
  void pauseBg() { audio().pauseMusic(); }
  void resumeBg();
  bool isBGSoundPlaying() const { return audio().isMusicPlaying(); }

  EffectId playEffect(const std::string& file);  // 0 when it is not heard
  void stopSound(EffectId sound) { audio().stopEffect(sound); }
  void preLoadEffect(const std::vector<std::string>& files);
  void unloadEffect(const std::vector<std::string>& files);
};

SoundManager& soundManager();
