// Saves small settings by key, in one file of the writable folder. If that file is damaged, it is
// renamed, and the program starts with the defaults.
#pragma once

#include <string>
#include <string_view>

#include "engine/core/Value.h"

class UserDefault {
 public:
  UserDefault();
  ~UserDefault();  // flushes

  std::string getString(std::string_view key, std::string_view fallback = "") const;
  int64_t getInteger(std::string_view key, int64_t fallback = 0) const;
  double getDouble(std::string_view key, double fallback = 0) const;
  bool getBool(std::string_view key, bool fallback = false) const;

  void set(std::string_view key, Value value);  // written at the end of the frame, or by flush()
  void remove(std::string_view key);
  // Returns whether everything is saved. If the disk is full, this is tried again from time to
  // time.
  bool flush();

 private:
  Value values_;
  bool hasChanges_ = false;
  double nextSaveAt_ = 0;
};

UserDefault& userDefault();
