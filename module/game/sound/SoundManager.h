// Plays the music and sounds of the games, if they are switched on in the settings and the app is
// in the foreground.
#pragma once

#include <string>
#include <vector>

#include "engine/sound/Audio.h"

class ViewBase;

class SoundManager {
 public:
  void playBg(const std::string& file);  // music, repeated
  void stopBg() { audio().stopMusic(); }
  void pauseBg() { audio().pauseMusic(); }
  bool isBGSoundPlaying() const { return audio().isMusicPlaying(); }

  EffectId playEffect(const std::string& file);
  // For a window that opens. The sound stops when the player closes the window.
  void playOpeningSound(ViewBase& window, const std::string& file, double delay = 0);
  void playVoice(const std::string& file);  // an effect with another switch in the settings
  void preLoadEffect(const std::vector<std::string>& files);
};

SoundManager& soundManager();
