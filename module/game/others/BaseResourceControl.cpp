/*
 * Turns the resource names into a queue of small steps and runs one per timer tick, in the order
 * sheets, pictures, sounds, skeletons. Pictures and skeletons are also held by this object.
 */
#include "module/game/others/BaseResourceControl.h"

#include <algorithm>

#include "engine/layout/SkeletonData.h"
#include "engine/sound/Audio.h"

BaseResourceControl::BaseResourceControl(const Resources& resources,
                                         std::function<void(int percent)> onProgress)
    : onProgress_(std::move(onProgress)) {
  // The steps copy the names, because they run after the constructor has returned and the caller's
  // lists may be gone by then.
  for (const auto& name : resources.pngPlist)
    steps_.push_back([name] { pictures().loadSheet(name + ".plist"); });
  for (const auto& name : resources.texture)
    steps_.push_back([this, name] { cachedResources_.push_back(pictures().get(name)); });
  for (const auto& name : resources.sound) steps_.push_back([name] { audio().preload(name); });
  for (const auto& name : resources.armatureEJson)
    steps_.push_back([this, name] { cachedResources_.push_back(SkeletonData::get(name)); });
  timer_ = scheduler().every(this, 1 / 60., [this] { loadNext(); });
}

void BaseResourceControl::loadNext() {
  constexpr size_t kMinStepCount = 100;
  const size_t stepCount = std::max(steps_.size(), kMinStepCount);
  // With 20 resources, ticks 21 to 100 load nothing and only move the progress on. With 250 there
  // are 250 ticks, and the first one reports 0 because the percentage is rounded down.
  if (doneStepCount_ < steps_.size()) steps_[doneStepCount_]();
  ++doneStepCount_;
  if (doneStepCount_ == stepCount) scheduler().cancel(timer_);
  onProgress_(int(doneStepCount_ * 100 / stepCount));
}
