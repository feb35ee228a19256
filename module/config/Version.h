// A version of the program or of one of its parts, such as "6.4". The parts are compared as
// numbers: 6.10 is newer than 6.4.
#pragma once

#include <compare>
#include <string>
#include <string_view>

#include "engine/core/Value.h"

struct Version {
  int major = 0, minor = 0;

  static Version parse(std::string_view text);  // 0.0 for an empty text; ignores a third part
  static Version of(const Value& record) {      // {major, minor}
    return {int(record["major"].toInt()), int(record["minor"].toInt())};
  }
  Value toRecord() const { return {{"major", major}, {"minor", minor}}; }
  std::string text() const { return std::to_string(major) + "." + std::to_string(minor); }
  auto operator<=>(const Version&) const = default;
};
