/*
 * Draws a button from up to three pictures and lays its label over them. The constructor loads the
 * pictures first, because the button's size can depend on the normal one. When drawing, a state
 * without a picture borrows the normal picture and dims it with the highlight opacity.
 */
#include "module/sdk/ui/VQButton.h"

#include "module/sdk/ui/Scale9.h"

VQButton::VQButton(const Params& params)
    : usesScale9_(params.images.scale9),
      capInsets_(params.images.capInsets),
      normalOpacity_(params.normalOpacity),
      highlightOpacity_(params.highlightOpacity),
      label_(make<VQLabel>(VQLabel::Params{.text = params.text,
                                           .fontSize = params.fontSize,
                                           .color = params.color,
                                           .align = Align::Center,
                                           .viewSize = params.viewSize})) {
  label_->setAnchorPoint({0.5f, 0.5f});
  addChild(label_);
  setButtonImage(State::Normal, params.images.normal);
  setButtonImage(State::Highlight, params.images.highlight);
  setButtonImage(State::Disable, params.images.disable);

  const Size pictureSize = skins_[0].size();
  setContentSize(!params.viewSize.empty() ? params.viewSize
                 : !pictureSize.empty()   ? pictureSize
                                          : label_->getContentSize());
  setTouchEnabled(true);
}

void VQButton::setButtonImage(State state, std::string_view image) {
  // An empty name must not reach stretchedArea(), which would look up the picture's size. The
  // button's own size stays as it is when a picture is replaced.
  skins_[size_t(state)] = {
      image, usesScale9_ && !image.empty() ? stretchedArea(image, capInsets_) : Rect{}};
}

void VQButton::relayout() {
  label_->setPosition(getContentSize().width / 2, getContentSize().height / 2);
  label_->setOpacity(getState() == State::Normal ? normalOpacity_ : highlightOpacity_);
}

void VQButton::draw(Canvas& canvas) {
  VQViewGroup::draw(canvas);
  // Being selected comes before the real state, so a selected button looks pressed even while it
  // is disabled.
  const State shownState = isSelected_ ? State::Highlight : getState();
  Skin& skin = skins_[size_t(shownState)];
  const Color previousTint = canvas.state.tint;
  // A pressed button without its own picture is drawn at 200 / 255, about 78 %, by default.
  canvas.state.tint = previousTint.faded(
      float(skin || shownState == State::Normal ? normalOpacity_ : highlightOpacity_) / 255);
  (skin ? skin : skins_[0]).draw(canvas, boxOf(*this), label_->getText().empty() ? "" : "btn");
  // The tint belongs to the shared canvas, so it has to be put back for whatever is drawn next.
  canvas.state.tint = previousTint;
}
