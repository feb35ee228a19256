// Plays music, one piece at a time, and sound effects. Files are found through the search paths; if
// x.mp3 is missing, x.wav is used. A missing file is ignored. If an effect is started twice within
// 50 ms, it plays only once: two would just be louder.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"

struct Mix_Chunk;

using EffectId = uint64_t;  // one playback of an effect; 0: none

class Audio {
 public:
  explicit Audio(bool isSilent);  // silent: plays everything without output
  ~Audio();

  void playMusic(std::string_view file, bool loop = true);
  void stopMusic();
  void pauseMusic();
  void resumeMusic();
  bool isMusicPlaying() const;
  const std::string& musicFile() const { return musicFile_; }  // "" if none was started
  void setMusicVolume(float volume);                           // 0 to 1

  EffectId playEffect(std::string_view file, bool loop = false);
  void stopEffect(EffectId id);
  void stopAllEffects();
  void pauseAllEffects();
  void resumeAllEffects();

  Signal<const std::string&> onSoundStart;  // sent before music or an effect starts, with its file

  void preload(std::string_view file);
  void unload(std::string_view file);  // stops it first

 private:
  // The full path of a sound file, or "" if it is missing or there is no audio device. Opens the
  // device for the first file.
  std::string findFileAndOpenDevice(std::string_view file);
  struct Effect {
    Mix_Chunk* sound = nullptr;  // null if it can't be played
    double lastPlayedAt = -1;    // seconds
  };
  Effect& load(std::string_view file);

  enum class Device { Unused, Open, Missing } device_ = Device::Unused;
  std::string musicFile_;
  std::shared_ptr<void> music_;  // a Mix_Music, whose struct has a new name since 2.8
  std::map<std::string, Effect, std::less<>> effects_;
  std::map<int, EffectId> effectIdByChannel_;
  EffectId lastEffectId_ = 0;
  float musicVolume_ = 1;
};

Audio& audio();
