/*
 * Draws a box picture with a label to its right and flips its state on a click. The state and the
 * picture shown are kept apart, because the picture can start as checked while the state is still
 * false. A click goes through setChecked() and then calls the listener, which therefore sees the
 * new state.
 */
#include "module/sdk/ui/VQCheckBox.h"

#include "engine/ui/Control.h"

VQCheckBox::VQCheckBox(const Params& params)
    : skins_{params.images.on, params.images.off, params.images.pressedOn,
             params.images.pressedOff},
      label_(make<VQLabel>(params.label)),
      showsCheckedImage_(params.on) {
  label_->setAnchorPoint({0, 0.5f});
  addChild(label_);
  relayout();
  setOnClickListener([this] {
    setChecked(!isSelected_);
    callIfSet(onChange_);
  });
}

void VQCheckBox::setChecked(bool checked) {
  if (checked == std::exchange(isSelected_, checked)) return;
  showsCheckedImage_ = checked;
}

void VQCheckBox::setLabelOffset(float x) {
  labelOffset_ = x;
  relayout();
}

void VQCheckBox::relayout() {
  const auto [width, height] = skins_[0].size();
  label_->setPosition(width + labelOffset_, height / 2);
  label_->setOpacity(isEnable() ? 255 : 45);
  // The label counts as part of the box: a picture 40 wide, an offset of 10 and a text 100 wide
  // give 150.
  setContentSize({width + labelOffset_ + label_->getContentSize().width, height});
}

void VQCheckBox::draw(Canvas& canvas) {
  VQViewGroup::draw(canvas);
  const size_t skinIndex = showsCheckedImage_ ? 0 : 1;
  // The pressed pictures come two places after their normal ones: 0 and 2 are on, 1 and 3 are off.
  Skin& pressedSkin = skins_[skinIndex + 2];
  Skin& skin = getState() == State::Highlight && pressedSkin ? pressedSkin : skins_[skinIndex];
  const auto [width, height] = skins_[0].size();
  const Color previousTint = canvas.state.tint;
  if (!isEnable()) canvas.state.tint = previousTint.faded(170 / 255.f);
  skin.draw(canvas, {0, 0, width, height});
  canvas.state.tint = previousTint;
}
