// The player's settings, which are saved on the device:
//   if (Settings::soundEffect.get()) …
//   Settings::soundEffect.set(false);
#pragma once

#include "module/public/script/utils/Setting.h"

struct Settings {
  static constexpr Setting<float> soundVolume{"sound_volume", 0.5f};  // of the music
  static constexpr Setting<bool> music{"sound_bg", true};             // music
  static constexpr Setting<bool> soundEffect{"sound_effect", true};   // also the sounds of buttons
  static constexpr Setting<bool> soundVoice{"sound_voice", true};
  static constexpr Setting<bool> barrageOpen{"barrage", true};  // chat messages cross the screen
  static constexpr Setting<int> vipTalkColor{"vip_color", 0};
};
