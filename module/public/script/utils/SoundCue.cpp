#include "module/public/script/utils/SoundCue.h"

#include <utility>

#include "engine/sound/Audio.h"
#include "module/public/script/utils/Settings.h"

void playCue(SoundCue cue) {
  // Indexed by SoundCue, so the order must match the enum. It is built on each call, so a replaced
  // click sound takes effect at once.
  const std::string cueFiles[] = {"", currentClickSound, "audio/btn_sound_open.mp3",
                                  "audio/btn_sound_close.mp3", "audio/tongyong/ty_get_reward.mp3"};
  if (cue == SoundCue::None || !Settings::areSoundEffectsOn.get()) return;
  const EffectId sound = audio().playEffect(cueFiles[int(cue)]);
  // The sound of a reward ends that of the previous one.
  static EffectId rewardSound = 0;
  // Remembers the new sound and stops the one before.
  if (cue == SoundCue::Reward && sound) audio().stopEffect(std::exchange(rewardSound, sound));
}
