// The player's settings, which are saved on the device:
//   if (Settings::areSoundEffectsOn.get()) …
//   Settings::areSoundEffectsOn.set(false);
#pragma once

#include "module/public/script/utils/Setting.h"

struct Settings {
  static constexpr Setting<float> musicVolume{"sound_volume", 0.5f};
  static constexpr Setting<bool> isMusicOn{"sound_bg", true};
  // Also the sounds of buttons.
  static constexpr Setting<bool> areSoundEffectsOn{"sound_effect", true};
  static constexpr Setting<bool> areVoicesOn{"sound_voice", true};
  // Chat messages cross the screen.
  static constexpr Setting<bool> isChatBarrageOn{"barrage", true};
  static constexpr Setting<int> vipChatColorIndex{"vip_color", 0};
};
