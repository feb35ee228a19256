#include "module/game/others/BaseResourceControl.h"

#include <algorithm>

#include "engine/anim/SkeletonData.h"
#include "engine/sound/Audio.h"

BaseResourceControl::BaseResourceControl(const Resources& resources,
                                         std::function<void(int percent)> progress)
    : progress_(std::move(progress)) {
  for (const auto& name : resources.pngPlist)
    loads_.push_back([name] { pictures().loadSheet(name + ".plist"); });
  for (const auto& name : resources.texture)
    loads_.push_back([this, name] { kept_.push_back(pictures().get(name)); });
  for (const auto& name : resources.sound) loads_.push_back([name] { audio().preload(name); });
  for (const auto& name : resources.armatureEJson)
    loads_.push_back([this, name] { kept_.push_back(SkeletonData::get(name)); });
  timer_ = scheduler().every(this, 1 / 60., [this] { step(); });
}

void BaseResourceControl::step() {
  constexpr size_t kFewest = 100;
  const size_t steps = std::max(loads_.size(), kFewest);
  if (done_ < loads_.size()) loads_[done_]();
  ++done_;
  if (done_ == steps) scheduler().cancel(timer_);
  progress_(int(done_ * 100 / steps));
}
