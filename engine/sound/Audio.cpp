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

constexpr int kMixerChannels = 32;
constexpr float kEffectVolume = 0.5f;       // many play at the same time, over the music
constexpr double kMinRepeatSeconds = 0.05;  // seconds in which the same effect isn't repeated

int toMixerVolume(float volume) { return int(volume * MIX_MAX_VOLUME); }

// Exists while a sound starts, stops or pauses, usually in the middle of a wave. The audio thread
// may run at the same time. It detects this if the number of starts and ends of changes is odd or
// has changed.
std::atomic<int> changeStartAndEndCount = 0;
struct SoundChangeScope {
  SoundChangeScope() { ++changeStartAndEndCount; }
  ~SoundChangeScope() { ++changeStartAndEndCount; }
};

// Such a cut would cause a click. So the change is spread over 20 ms.
void smoothChanges(std::span<float> samples) {
  constexpr float kFadeStep = 50.f / (2 * MIX_DEFAULT_FREQUENCY);
  static float lastSample[2], jump[2], remainingFraction = 0;
  static int countOneBufferAgo = 0, countTwoBuffersAgo = 0;
  const int currentCount = changeStartAndEndCount;
  // A cut while one buffer is mixed may only affect the next buffer. So both are checked.
  if (currentCount != countTwoBuffersAgo || currentCount % 2) {
    for (const size_t side : {0, 1}) jump[side] = lastSample[side] - samples[side];
    remainingFraction = 1;
  }
  countTwoBuffersAgo = std::exchange(countOneBufferAgo, currentCount);
  for (size_t i = 0; i < samples.size(); ++i) {
    lastSample[i % 2] = samples[i] += jump[i % 2] * remainingFraction;
    remainingFraction = std::max(remainingFraction - kFadeStep, 0.f);
  }
}

// Many sounds together may be louder than the device can play. Then the volume is reduced
// immediately, and rises again within a second.
void limitVolume(std::span<float> samples) {
  constexpr float kMaxLevel = 0.9f, kRecoveryStep = 1.f / (2 * MIX_DEFAULT_FREQUENCY);
  static float volume = 1;
  for (float& sample : samples) {
    volume = std::min(volume + kRecoveryStep, kMaxLevel / std::max(std::abs(sample), kMaxLevel));
    sample *= volume;
  }
}

void processOutput(int, void* bytes, int size, void*) {
  const std::span samples(static_cast<float*>(bytes), size_t(size) / sizeof(float));
  smoothChanges(samples);
  limitVolume(samples);
}

}  // namespace

Audio::Audio(bool isSilent) {
  if (!isSilent) return;
  SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
  // SDL would turn Ctrl+C into an event, which nothing reads off screen.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
}

Audio::~Audio() {
  if (device_ != Device::Open) return;
  stopMusic();
  stopAllEffects();
  for (auto& [file, effect] : effects_) Mix_FreeChunk(effect.sound);
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

std::string Audio::findFileAndOpenDevice(std::string_view file) {
  std::string path = files().find(file);
  if (path.empty()) path = files().find(replaceExtension(file, ".wav"));
  if (path.empty() || device_ == Device::Missing) return "";
  if (device_ == Device::Open) return path;
  // Always this rate and two channels, whatever the device has: processOutput() relies on them.
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0 ||
      Mix_OpenAudioDevice(MIX_DEFAULT_FREQUENCY, AUDIO_F32SYS, 2, 1024, nullptr, 0) != 0) {
    logWarn("no sound, since the audio device can't be opened: %s", SDL_GetError());
    device_ = Device::Missing;
    return "";
  }
  device_ = Device::Open;
  Mix_RegisterEffect(MIX_CHANNEL_POST, processOutput, nullptr, nullptr);
  Mix_AllocateChannels(kMixerChannels);
  Mix_Volume(-1, toMixerVolume(kEffectVolume));
  setMusicVolume(musicVolume_);
  return path;
}

void Audio::playMusic(std::string_view file, bool loop) {
  stopMusic();
  musicFile_ = file;
  const std::string path = findFileAndOpenDevice(file);
  if (path.empty()) return;
  onSoundStart(musicFile_);
  Mix_Music* const music = Mix_LoadMUS(path.c_str());
  if (!music) return logError("%s: %s", path.c_str(), Mix_GetError());
  music_.reset(music, Mix_FreeMusic);
  const SoundChangeScope changeScope;
  Mix_PlayMusic(music, loop ? -1 : 1);
}

void Audio::stopMusic() {
  musicFile_.clear();
  const SoundChangeScope changeScope;
  music_ = nullptr;
}

void Audio::pauseMusic() {
  const SoundChangeScope changeScope;
  if (music_) Mix_PauseMusic();
}

void Audio::resumeMusic() {
  const SoundChangeScope changeScope;
  if (music_) Mix_ResumeMusic();
}

bool Audio::isMusicPlaying() const { return music_ && Mix_PlayingMusic() && !Mix_PausedMusic(); }

void Audio::setMusicVolume(float volume) {
  musicVolume_ = volume;
  if (device_ == Device::Open) Mix_VolumeMusic(toMixerVolume(volume));
}

Audio::Effect& Audio::load(std::string_view file) {
  if (const auto found = effects_.find(file); found != effects_.end()) return found->second;
  const std::string path = findFileAndOpenDevice(file);
  Mix_Chunk* sound = path.empty() ? nullptr : Mix_LoadWAV(path.c_str());
  if (!path.empty() && !sound) logError("%s: %s", path.c_str(), Mix_GetError());
  return effects_[std::string(file)] = {sound};
}

EffectId Audio::playEffect(std::string_view file, bool loop) {
  Effect& effect = load(file);
  const double now = steadySeconds();
  if (!effect.sound || (!loop && now - effect.lastPlayedAt < kMinRepeatSeconds)) return 0;
  onSoundStart(std::string(file));
  const int channel = Mix_PlayChannel(-1, effect.sound, loop ? -1 : 0);
  if (channel < 0) return 0;
  effect.lastPlayedAt = now;
  return effectIdByChannel_[channel] = ++lastEffectId_;
}

void Audio::stopEffect(EffectId id) {
  const SoundChangeScope changeScope;
  for (const auto& [channel, effectId] : effectIdByChannel_)
    if (effectId == id) Mix_HaltChannel(channel);
}

void Audio::stopAllEffects() {
  const SoundChangeScope changeScope;
  if (device_ == Device::Open) Mix_HaltChannel(-1);
}

void Audio::pauseAllEffects() {
  const SoundChangeScope changeScope;
  if (device_ == Device::Open) Mix_Pause(-1);
}

void Audio::resumeAllEffects() {
  const SoundChangeScope changeScope;
  if (device_ == Device::Open) Mix_Resume(-1);
}

void Audio::preload(std::string_view file) { load(file); }

void Audio::unload(std::string_view file) {
  const auto found = effects_.find(file);
  if (found == effects_.end()) return;
  if (found->second.sound)
    Mix_FreeChunk(found->second.sound);  // the mixer stops the channels that play it
  effects_.erase(found);
}
