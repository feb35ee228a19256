#include "engine/sound/Audio.h"

#include <SDL2/SDL_mixer.h>

#include <atomic>
#include <cmath>

#include "module/config/Paths.h"
#include "test/EngineFixture.h"

namespace {

using AudioTest = EngineFixture;

TEST_F(AudioTest, EffectsEndWhenTheyAreStoppedOrUnloaded) {
  setSearchPaths();
  const std::string sound = "public/res/audio/btn_sound_open.wav";
  const EffectId first = audio().playEffect(sound, true);
  audio().playEffect(sound, true);
  EXPECT_EQ(Mix_Playing(-1), 2);
  audio().stopEffect(first);
  EXPECT_EQ(Mix_Playing(-1), 1);
  audio().unload(sound);
  EXPECT_EQ(Mix_Playing(-1), 0);
}

// The test music is a constant signal at half of the maximum. If it started or ended abruptly, this
// jump would be heard as a click.
TEST_F(AudioTest, MusicBeginsAndEndsWithoutAClick) {
  const std::string header(
      "RIFF\x24\xac\0\0WAVEfmt \x10\0\0\0\1\0\1\0\x44\xac\0\0\x44\xac\0\0\1\0\x08\0data\0\xac\0\0",
      44);
  files().write("still.wav", header + std::string(0xac00, '\xc0'));
  audio().preload("still.wav");  // opens the device
  struct Recorder {
    std::atomic<float> level = NAN;      // nothing yet
    std::atomic<float> largestStep = 0;  // the largest so far
  } recorder;
  Mix_SetPostMix(
      [](void* data, Uint8* bytes, int size) {
        auto& [level, largestStep] = *static_cast<Recorder*>(data);
        for (int i = 0; i < size; i += 2 * sizeof(float)) {
          const float newLevel = *reinterpret_cast<float*>(bytes + i);
          largestStep = std::max(+largestStep, std::abs(newLevel - level));
          level = newLevel;
        }
      },
      &recorder);
  const auto becomes = [&](float expectedLevel) {
    constexpr double kTimeout = 600;  // the device runs in real time: this is a few real seconds
    return waitUntil([&] { return std::abs(recorder.level - expectedLevel) < 0.01; }, kTimeout);
  };
  EXPECT_TRUE(becomes(0));  // the recorder runs before the music starts
  audio().playMusic("still.wav");
  EXPECT_TRUE(becomes(0.5));
  audio().pauseMusic();
  EXPECT_TRUE(becomes(0));
  audio().resumeMusic();
  EXPECT_TRUE(becomes(0.5));
  audio().stopMusic();
  EXPECT_TRUE(becomes(0));
  Mix_SetPostMix(nullptr, nullptr);
  EXPECT_LT(recorder.largestStep, 0.01);
}

}  // namespace
