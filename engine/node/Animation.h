// Frame animation: pictures that a Sprite displays one after the other. Start it with
// sprite.runAction(animate(animation)). Sprites can share an Animation.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/Picture.h"

class Animation : public Object {
 public:
  // Names of sheet frames or files. Missing ones are skipped. If all are missing, a placeholder is
  // displayed for the whole duration.
  Animation(const std::vector<std::string>& pictureNames, double secondsPerFrame,
            Size placeholderSize = {});
  // The names are a pattern with a number, such as "fish/swim_%02d.png", from first to last.
  Animation(std::string_view pattern, int firstNumber, int lastNumber, double secondsPerFrame,
            Size placeholderSize = {});

  // Pictures that are already loaded, such as parts of a larger one.
  Animation(std::vector<Ref<Picture>> frames, double secondsPerFrame)
      : frames(std::move(frames)), secondsPerFrame(secondsPerFrame) {}

  double durationSeconds() const { return double(frames.size()) * secondsPerFrame; }

  const std::vector<Ref<Picture>> frames;
  const double secondsPerFrame;
};
