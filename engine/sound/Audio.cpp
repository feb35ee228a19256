#include "engine/sound/Audio.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <span>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"

namespace {

constexpr int kChannels = 32;
constexpr float kEffectVolume = 0.5f;  // many play at the same time, over the music
constexpr double kMoment = 0.05;       // seconds in which the same effect isn't repeated

int mixVolume(float volume) { return int(volume * MIX_MAX_VOLUME); }

// Exists while a sound starts, stops or pauses, usually in the middle of a wave. The audio thread
// may run at the same time. It detects this by a counter that is odd or has changed.
std::atomic<int> cuts = 0;
struct Cut {
  Cut() { ++cuts; }
  ~Cut() { ++cuts; }
};

// Such a cut would cause a click. So the change is spread over 20 ms.
void soften(std::span<float> stream) {
  constexpr float kFall = 50.f / (2 * MIX_DEFAULT_FREQUENCY);
  static float last[2], step[2], left = 0;
  static int known = 0, before = 0;
  const int now = cuts;
  // A cut while one buffer is mixed may only affect the next buffer. So both are checked.
  if (now != before || now % 2) {
    for (const size_t side : {0, 1}) step[side] = last[side] - stream[side];
    left = 1;
  }
  before = std::exchange(known, now);
  for (size_t i = 0; i < stream.size(); ++i) {
    last[i % 2] = stream[i] += step[i % 2] * left;
    left = std::max(left - kFall, 0.f);
  }
}

// Many sounds together may be louder than the device can play. Then the volume is reduced
// immediately, and rises again within a second.
void limit(std::span<float> stream) {
  constexpr float kLoudest = 0.9f, kRecovery = 1.f / (2 * MIX_DEFAULT_FREQUENCY);
  static float volume = 1;
  for (float& value : stream) {
    volume = std::min(volume + kRecovery, kLoudest / std::max(std::abs(value), kLoudest));
    value *= volume;
  }
}

void finish(int, void* bytes, int size, void*) {
  const std::span stream(static_cast<float*>(bytes), size_t(size) / sizeof(float));
  soften(stream);
  limit(stream);
}

}  // namespace

Audio::Audio(bool silent) {
  if (silent) SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
}

Audio::~Audio() {
  if (device_ != Device::Open) return;
  stopMusic();
  stopAllEffects();
  for (auto& [file, effect] : effects_) Mix_FreeChunk(effect.sound);
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

std::string Audio::find(std::string_view file) {
  std::string path = files().find(file);
  if (path.empty()) path = files().find(replaceExtension(file, ".wav"));
  if (path.empty() || device_ == Device::Missing) return "";
  if (device_ == Device::Open) return path;
  // Always this rate and two channels, whatever the device has: finish() relies on them.
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 ||
      Mix_OpenAudioDevice(MIX_DEFAULT_FREQUENCY, AUDIO_F32SYS, 2, 1024, nullptr, 0) != 0) {
    logWarn("no sound, since the audio device can't be opened: %s", SDL_GetError());
    device_ = Device::Missing;
    return "";
  }
  device_ = Device::Open;
  Mix_RegisterEffect(MIX_CHANNEL_POST, finish, nullptr, nullptr);
  Mix_AllocateChannels(kChannels);
  Mix_Volume(-1, mixVolume(kEffectVolume));
  setMusicVolume(musicVolume_);
  return path;
}

void Audio::playMusic(std::string_view file, bool loop) {
  stopMusic();
  musicFile_ = file;
  const std::string path = find(file);
  if (path.empty()) return;
  begins(musicFile_);
  Mix_Music* const music = Mix_LoadMUS(path.c_str());
  if (!music) return logError("%s: %s", path.c_str(), Mix_GetError());
  music_.reset(music, Mix_FreeMusic);
  const Cut cut;
  Mix_PlayMusic(music, loop ? -1 : 1);
}

void Audio::stopMusic() {
  musicFile_.clear();
  const Cut cut;
  music_ = nullptr;
}

void Audio::pauseMusic() {
  const Cut cut;
  if (music_) Mix_PauseMusic();
}

void Audio::resumeMusic() {
  const Cut cut;
  if (music_) Mix_ResumeMusic();
}

bool Audio::isMusicPlaying() const { return music_ && Mix_PlayingMusic() && !Mix_PausedMusic(); }

void Audio::setMusicVolume(float volume) {
  musicVolume_ = volume;
  if (device_ == Device::Open) Mix_VolumeMusic(mixVolume(volume));
}

Audio::Effect& Audio::load(std::string_view file) {
  if (const auto known = effects_.find(file); known != effects_.end()) return known->second;
  const std::string path = find(file);
  Mix_Chunk* sound = path.empty() ? nullptr : Mix_LoadWAV(path.c_str());
  if (!path.empty() && !sound) logError("%s: %s", path.c_str(), Mix_GetError());
  return effects_[std::string(file)] = {sound};
}

EffectId Audio::playEffect(std::string_view file, bool loop) {
  Effect& effect = load(file);
  const double now = steadySeconds();
  if (!effect.sound || (!loop && now - effect.playedAt < kMoment)) return 0;
  begins(std::string(file));
  const int channel = Mix_PlayChannel(-1, effect.sound, loop ? -1 : 0);
  if (channel < 0) return 0;
  effect.playedAt = now;
  return channels_[channel] = ++last_;
}

void Audio::stopEffect(EffectId id) {
  const Cut cut;
  for (const auto& [channel, playing] : channels_)
    if (playing == id) Mix_HaltChannel(channel);
}

void Audio::stopAllEffects() {
  const Cut cut;
  if (device_ == Device::Open) Mix_HaltChannel(-1);
}

void Audio::pauseAllEffects() {
  const Cut cut;
  if (device_ == Device::Open) Mix_Pause(-1);
}

void Audio::resumeAllEffects() {
  const Cut cut;
  if (device_ == Device::Open) Mix_Resume(-1);
}

void Audio::preload(std::string_view file) { load(file); }

void Audio::unload(std::string_view file) {
  const auto known = effects_.find(file);
  if (known == effects_.end()) return;
  if (known->second.sound)
    Mix_FreeChunk(known->second.sound);  // the mixer stops the channels that play it
  effects_.erase(known);
}
