// Progress bars, from 0 to 100 percent.
#pragma once

#include "engine/draw/Skin.h"
#include "engine/node/Node.h"

// The base class.
class Progress : public Node {
 public:
  explicit Progress(std::string_view picture);

  void setPicture(std::string_view name);  // also sets the size, unless there is one already
  void setPercent(float percent);
  float getPercent() const { return percent_; }

  std::string describeSelf() const override;

 protected:
  Skin skin_;

 private:
  float percent_ = 100;
};

Ref<Interval> progressTo(double seconds, float percent);  // an action for a Progress

class LoadingBar : public Progress {
 public:
  enum class StartSide { Left, Right, Bottom, Top };
  explicit LoadingBar(std::string_view picture = {}) : Progress(picture) {}
  void setStartSide(StartSide startSide) { startSide_ = startSide; }
  void setStretchedArea(Rect area) { skin_.stretchedArea = area; }

 protected:
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;

 private:
  StartSide startSide_ = StartSide::Left;
};

// Fills clockwise from the top, like the hand of a clock.
class RadialProgress : public Progress {
 public:
  explicit RadialProgress(std::string_view picture = {}) : Progress(picture) {}

 protected:
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
};
