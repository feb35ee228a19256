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
  // Names of picture sheets, pictures, sounds and skeletons.
  struct Resources {
    std::vector<std::string> pngPlist, texture, sound, armatureEJson;
  };
  // Starts to load. `onProgress` is called with 0 to 100. Deleting the object stops the loading.
  BaseResourceControl(const Resources& resources, std::function<void(int percent)> onProgress);

 private:
  void loadNext();

  std::vector<std::function<void()>> steps_;
  std::function<void(int percent)> onProgress_;
  size_t doneStepCount_ = 0;
  TimerId timer_ = 0;
  std::vector<Ref<Object>> cachedResources_;  // keeps in memory what isn't used yet
};
