// A setting that is saved on the device. Settings.h shows how to use it.
#pragma once

#include <type_traits>

#include "engine/file/UserDefault.h"

template <class T>
struct Setting {
  const char* key;
  T fallback;

  T get() const {
    if constexpr (std::is_same_v<T, bool>) return userDefault().getBool(key, fallback);
    if constexpr (std::is_same_v<T, int>) return int(userDefault().getInteger(key, fallback));
    if constexpr (std::is_same_v<T, float>) return float(userDefault().getDouble(key, fallback));
    if constexpr (std::is_same_v<T, std::string>) return userDefault().getString(key, fallback);
  }
  void set(T value) const { userDefault().set(key, value); }
};
