// "6.4": a version as the start-up knows it. Parts compare as numbers, the major one first.
#pragma once

#include <compare>
#include <string>
#include <string_view>

#include "engine/core/Value.h"

struct Version {
  int major = 0, minor = 0;

  static Version parse(std::string_view text);  // 0.0 for nothing; a third part is ignored
  static Version of(const Value& record) {      // {major, minor}
    return {int(record["major"].toInt()), int(record["minor"].toInt())};
  }
  Value record() const { return {{"major", major}, {"minor", minor}}; }
  std::string text() const { return std::to_string(major) + "." + std::to_string(minor); }
  auto operator<=>(const Version&) const = default;
};
