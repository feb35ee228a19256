// Preloads pictures, sounds and animations, one per frame. It takes at least a hundred frames, so
// that a progress bar moves visibly.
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
  // Starts to load. `progress` is called with 0 to 100. Deleting the object stops the loading.
  BaseResourceControl(const Resources& resources, std::function<void(int percent)> progress);

 private:
  void loadNext();

  std::vector<std::function<void()>> steps_;
  std::function<void(int percent)> progress_;
  size_t doneSteps_ = 0;
  TimerId timer_ = 0;
  std::vector<Ref<Object>> cached_;  // keeps in memory what isn't used yet
};
