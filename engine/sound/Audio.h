// Music, of which one plays at a time, and effects. Files are found through the search paths; x.mp3
// may also stand there as x.wav, and one that is not there is simply not heard. An effect that is
// played twice within a moment is heard once: two of them are only louder.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"

struct Mix_Chunk;

using EffectId = uint64_t;  // 0 is never an effect

class Audio {
 public:
  explicit Audio(bool silent);  // silent: everything plays, nothing is heard
  ~Audio();

  void playMusic(std::string_view file, bool loop = true);
  void stopMusic();
  void pauseMusic();
  void resumeMusic();
  bool isMusicPlaying() const;
  const std::string& music() const { return musicFile_; }  // "" when none was started
  void setMusicVolume(float volume);                       // 0 to 1

  EffectId playEffect(std::string_view file, bool loop = false);
  void stopEffect(EffectId id);
  void stopAllEffects();
  void pauseAllEffects();
  void resumeAllEffects();

  Signal<const std::string&> begins;  // music or an effect, by its file

  void preload(std::string_view file);
  void unload(std::string_view file);  // stops it first

 private:
  // The full path of a file that is there and can be heard, or "". The device is opened for the
  // first one.
  std::string find(std::string_view file);
  struct Effect {
    Mix_Chunk* sound = nullptr;  // null: it cannot be played
    double playedAt = -1;        // s
  };
  Effect& load(std::string_view file);

  enum class Device { Unused, Open, Missing } device_ = Device::Unused;
  std::string musicFile_;
  std::shared_ptr<void> music_;  // a Mix_Music, whose struct has a new name since 2.8
  std::map<std::string, Effect, std::less<>> effects_;
  std::map<int, EffectId> channels_;
  EffectId last_ = 0;
  float musicVolume_ = 1;
};

Audio& audio();
