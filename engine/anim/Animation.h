// Pictures to show one after the other on a Sprite: sprite.runAction(animate(animation)). Made once
// and shared by all who play it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Picture.h"

class Animation : public Object {
 public:
  // Names of sheet frames or files. Those that are not there are left out; when none is there, a
  // stand-in is shown for all their time.
  Animation(const std::vector<std::string>& names, double secondsPerFrame, Size standIn = {});
  // Named by a pattern with a number in it, "fish/swim_%02d.png", from the first to the last.
  Animation(std::string_view pattern, int first, int last, double secondsPerFrame,
            Size standIn = {});

  // Frames that are there already, such as parts of one picture.
  Animation(std::vector<Ref<Picture>> frames, double secondsPerFrame)
      : frames(std::move(frames)), secondsPerFrame(secondsPerFrame) {}

  double seconds() const { return double(frames.size()) * secondsPerFrame; }

  const std::vector<Ref<Picture>> frames;
  const double secondsPerFrame;
};
