// Settings that are saved on the device for each player: which guides and tips he has seen.
//   if (!PlayerSettings::hasSeenTreasureStory.get(playerId)) …
#pragma once

#include <cstdint>
#include <string>

#include "module/public/script/utils/Setting.h"

template <class T>
struct PlayerSetting {
  const char* prefix;

  // Returns 0, false or "" until a value was set.
  T get(int64_t playerId) const { return Setting<T>{key(playerId).c_str(), {}}.get(); }
  void set(int64_t playerId, const T& value) const {
    Setting<T>{key(playerId).c_str(), {}}.set(value);
  }

 private:
  std::string key(int64_t playerId) const { return prefix + std::to_string(playerId); }
};

struct PlayerSettings {
  static constexpr PlayerSetting<bool> hasSeenTreasureStory{"FirstConchState_"};
  // Times are in seconds since 1970.
  static constexpr PlayerSetting<int> phoneChargeTipHiddenAt{"PhoneChargeTip_"};
  static constexpr PlayerSetting<int> guestReminderShownAt{"guestBind_"};
  // The dealt cards of a card game that isn't finished.
  static constexpr PlayerSetting<std::string> monkeySeaCards{"monkeyKingSea_"};
};
