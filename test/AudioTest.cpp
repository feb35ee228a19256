#include "engine/sound/Audio.h"

#include <SDL2/SDL_mixer.h>

#include "module/config/Paths.h"
#include "test/EngineStage.h"

namespace {

using AudioTest = EngineStage;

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

}  // namespace
