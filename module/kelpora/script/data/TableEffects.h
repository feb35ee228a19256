// The effects of a room, kelporaconfig/effects.json. showEffect() in Effects.h starts one.
#pragma once

#include <string>
#include <string_view>
#include <vector>

struct Effect {
  std::string name;
  std::string figure;          // its name in figures.json or its path; "x.plist" for particles
  std::string animationName;   // the animation of the figure; "" for its first one
  bool loops = false;          // until durationSeconds are over; if 0, until the node is removed
  double durationSeconds = 0;  // 0 for the length of the animation
  float scale = 1;
  int zOrder = 0;
  std::string sound;
};

class TableEffects {
 public:
  TableEffects();
  const Effect* find(std::string_view name) const;  // null if there is none
  const std::vector<Effect>& records() const { return records_; }

 private:
  std::vector<Effect> records_;
};
