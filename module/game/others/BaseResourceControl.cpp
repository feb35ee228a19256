#include "module/game/others/BaseResourceControl.h"

#include <algorithm>

#include "engine/anim/SkeletonData.h"
#include "engine/sound/Audio.h"

BaseResourceControl::BaseResourceControl(const Resources& resources,
                                         std::function<void(int percent)> progress)
    : progress_(std::move(progress)) {
  for (const auto& name : resources.pngPlist)
    steps_.push_back([name] { pictures().loadSheet(name + ".plist"); });
  for (const auto& name : resources.texture)
    steps_.push_back([this, name] { cached_.push_back(pictures().get(name)); });
  for (const auto& name : resources.sound) steps_.push_back([name] { audio().preload(name); });
  for (const auto& name : resources.armatureEJson)
    steps_.push_back([this, name] { cached_.push_back(SkeletonData::get(name)); });
  timer_ = scheduler().every(this, 1 / 60., [this] { loadNext(); });
}

void BaseResourceControl::loadNext() {
  constexpr size_t kMinSteps = 100;
  const size_t stepCount = std::max(steps_.size(), kMinSteps);
  if (doneSteps_ < steps_.size()) steps_[doneSteps_]();
  ++doneSteps_;
  if (doneSteps_ == stepCount) scheduler().cancel(timer_);
  progress_(int(doneSteps_ * 100 / stepCount));
}
