// A slider: a knob on a track that sets a value from 0 to 100. In a scroll view, dragging the knob
// doesn't scroll. setPercent() doesn't call onChange, so a listener may change the value.
#pragma once

#include "engine/draw/Skin.h"
#include "engine/ui/Control.h"

class Slider : public Control {
 public:
  void setPictures(std::string_view track, std::string_view filledTrack, std::string_view knob);
  void setStretchedArea(Rect area);  // of the track and its filled part
  void setPercent(float percent);
  float getPercent() const { return percent_; }
  std::function<void(float percent)> onChange;  // while the knob is dragged

  bool isTouchInside(Vec2 worldPoint) const override;
  TouchClaim touchBegan(const Touch& touch) override;
  void touchMoved(const Touch& touch) override;
  std::string describeSelf() const override;

 protected:
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  void moveKnob(const Touch& touch);

  Skin track_, filledTrack_, knob_;
  float percent_ = 0;
};
