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
  bool isBGSoundPlaying() const { return audio().isMusicPlaying(); }

  void playEffect(const std::string& file);
  void playVoice(const std::string& file);  // an effect that can be switched off alone
  void preLoadEffect(const std::vector<std::string>& files);
};

SoundManager& soundManager();
