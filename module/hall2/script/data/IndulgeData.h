// How long the player has played today. In a build for a single game the server's word also opens
// the reminders to rest.
#pragma once

#include <string>

#include "engine/core/Value.h"

class IndulgeData {
 public:
  // {onlineTime, antiAddictionTime} in milliseconds; the second until the player may log in again.
  void setonlineTime(const Value& push);
  const Value& getonlineTime() const { return time_; }
  std::string reminder() const;  // the view that suits the time, "" for none

  bool isReal = false;  // the player was asked for an identity since the login

  void resetData() { *this = {}; }

 private:
  Value time_;
};
