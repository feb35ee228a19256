// Loads pictures, sounds and animations ahead of their use, one a step, in at least a hundred
// steps, so that a progress bar has something to show.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Scheduler.h"

class BaseResourceControl : public Object {
 public:
  struct Resources {
    std::vector<std::string> pngPlist, texture, sound, armatureEJson;
  };
  // The progress is told in percent; at 100 all is there. It ends with this object.
  BaseResourceControl(const Resources& resources, std::function<void(int percent)> progress);

 private:
  void step();

  std::vector<std::function<void()>> loads_;
  std::function<void(int percent)> progress_;
  size_t done_ = 0;
  TimerId timer_ = 0;
  std::vector<Ref<Object>> kept_;  // what nobody shows yet
};
