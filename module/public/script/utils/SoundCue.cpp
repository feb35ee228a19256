#include "module/public/script/utils/SoundCue.h"

#include "engine/sound/Audio.h"
#include "module/public/script/utils/Settings.h"

void playCue(SoundCue cue) {
  const std::string files[] = {"", clickSound, "audio/btn_sound_open.mp3",
                               "audio/btn_sound_close.mp3", "audio/tongyong/ty_get_reward.mp3"};
  if (cue != SoundCue::None && Settings::soundEffect.get()) audio().playEffect(files[int(cue)]);
}
