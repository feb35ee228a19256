/*
 * Turns the position of a touch along the track into a percentage and draws the track, its filled
 * part and the knob from it. Control decides which touch is tracked; only that one moves the knob
 * and calls onChange.
 */
#include "engine/ui/Slider.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/ui/ScrollView.h"

void Slider::setPictures(std::string_view track, std::string_view filledTrack,
                         std::string_view knob) {
  // Keeps the stretched area, so setStretchedArea() may be called before or after this.
  track_ = {track, track_.stretchedArea};
  filledTrack_ = {filledTrack, filledTrack_.stretchedArea};
  knob_ = knob;
  if (getContentSize().empty()) setContentSize(track_.size());
}

void Slider::setStretchedArea(Rect area) {
  track_.stretchedArea = filledTrack_.stretchedArea = area;
}

// NaN fails the comparison and becomes 0, such as 0 / 0 in a slider without a width.
void Slider::setPercent(float percent) { percent_ = percent > 0 ? std::min(percent, 100.f) : 0; }

std::string Slider::describeSelf() const { return textf("%.0f%%", percent_); }

// Includes the parts of the knob that extend beyond the track.
bool Slider::isTouchInside(Vec2 worldPoint) const {
  auto [width, height] = getContentSize();
  // At 0 and 100 half of the knob is beyond the track. With a track of 200 x 10 and a knob of 30 x
  // 30, the box begins at (-15, -10) and measures 230 x 30.
  const Size overhang{knob_.size().width / 2, std::max(0.f, knob_.size().height - height) / 2};
  return Rect{-overhang.width, -overhang.height, width + 2 * overhang.width,
              height + 2 * overhang.height}
      .contains(convertToNodeSpace(worldPoint));
}

TouchClaim Slider::touchBegan(const Touch& touch) {
  auto claim = Control::touchBegan(touch);
  if (!isTrackedTouch(touch)) return claim;
  // The views around the slider have already begun to track this touch; now they drop it.
  if (auto* view = ScrollView::findContaining(*this)) view->stopDragging();
  moveKnob(touch);
  return claim;
}

void Slider::touchMoved(const Touch& touch) {
  Control::touchMoved(touch);
  if (isTrackedTouch(touch)) moveKnob(touch);
}

void Slider::moveKnob(const Touch& touch) {
  if (!isEnabled()) return;
  const float previousPercent = percent_;
  setPercent(100 * convertToNodeSpace(touch.point).x / getContentSize().width);
  // A finger beyond the end keeps giving 100, which is reported once.
  if (percent_ != previousPercent) callIfSet(onChange, percent_);
}

void Slider::draw(Canvas& canvas) {
  auto [width, height] = getContentSize();
  const float knobX = width * percent_ / 100;
  track_.draw(canvas, boxOf(*this));
  // The filled track is drawn at full size and cut off at the knob, so its picture isn't squeezed.
  canvas.pushClip({0, 0, knobX, height});
  filledTrack_.draw(canvas, boxOf(*this));
  canvas.popClip();
  auto knobSize = knob_.size();
  knob_.draw(canvas, {knobX - knobSize.width / 2, (height - knobSize.height) / 2, knobSize.width,
                      knobSize.height});
}

Ref<Node> Slider::copySelf() const { return make<Slider>(*this); }

void Slider::onCloned(const Node& original) {
  Control::onCloned(original);
  onChange = nullptr;
}
