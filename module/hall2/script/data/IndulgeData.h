// How long the player has played today.
#pragma once

#include <string>

#include "engine/core/Value.h"

class IndulgeData {
 public:
  // {onlineTime, antiAddictionTime} in milliseconds. antiAddictionTime is how long the player can't
  // log in.
  void setonlineTime(const Value& notice) { playTimes_ = notice; }
  const Value& getonlineTime() const { return playTimes_; }
  std::string reminderViewName() const;  // the view that reminds the player to rest now, or ""

  bool isReal = false;  // the player was asked for an identity since the login

  void resetData() { *this = {}; }

 private:
  Value playTimes_;
};
