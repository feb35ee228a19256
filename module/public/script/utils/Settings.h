// What the player has chosen, kept for the next start:
//   if (Settings::soundEffect.get()) …
//   Settings::soundEffect.set(false);
#pragma once

#include <type_traits>

#include "engine/file/UserDefault.h"

template <class T>
struct Setting {
  const char* key;
  T otherwise;  // until the player chooses

  T get() const {
    if constexpr (std::is_same_v<T, bool>) return userDefault().getBool(key, otherwise);
    if constexpr (std::is_same_v<T, int>) return int(userDefault().getInteger(key, otherwise));
    if constexpr (std::is_same_v<T, float>) return float(userDefault().getDouble(key, otherwise));
    if constexpr (std::is_same_v<T, std::string>) return userDefault().getString(key, otherwise);
  }
  void set(T value) const { userDefault().set(key, value); }
};

struct Settings {
  static constexpr Setting<float> soundVolume{"sound_volume", 0.5f};  // of the music
  static constexpr Setting<bool> soundBg{"sound_bg", true};           // music
  static constexpr Setting<bool> soundEffect{"sound_effect", true};   // with those of buttons
  static constexpr Setting<bool> soundVoice{"sound_voice", true};
  static constexpr Setting<bool> barrageOpen{"barrage", true};  // chat flies over the screen
  static constexpr Setting<int> vipTalkColor{"vip_color", 0};
};
