#include "engine/ui/Button.h"

Button::Button(std::string_view normalPicture, std::string_view pressedPicture,
               std::string_view disabledPicture)
    : caption_(make<Label>()) {
  addChild(caption_);
  setPictures(normalPicture, pressedPicture, disabledPicture);
}

void Button::setPictures(std::string_view normalPicture, std::string_view pressedPicture,
                         std::string_view disabledPicture) {
  auto stretchedArea = normalSkin_.stretchedArea;
  normalSkin_ = {normalPicture, stretchedArea};
  pressedSkin_ = {pressedPicture, stretchedArea};
  disabledSkin_ = {disabledPicture, stretchedArea};
  if (!hasFixedSize_) resize(normalSkin_.size());
}

void Button::setStretchedArea(Rect area) {
  normalSkin_.stretchedArea = pressedSkin_.stretchedArea = disabledSkin_.stretchedArea = area;
}

void Button::setContentSize(Size size) {
  hasFixedSize_ = true;
  resize(size);
}

// The caption keeps its distance from the middle.
void Button::resize(Size size) {
  auto previousSize = getContentSize();
  Node::setContentSize(size);
  caption_->setPosition(caption_->getPosition() +
                        Vec2{size.width - previousSize.width, size.height - previousSize.height} /
                            2);
}

void Button::draw(Canvas& canvas) {
  auto& skin = !isBright() ? disabledSkin_ : isPressed() ? pressedSkin_ : normalSkin_;
  // "btn" stands for a missing picture, without a text that the content would cover.
  const bool hasContent = !getText().empty() || getChildren().size() > 1;
  (skin ? skin : normalSkin_).draw(canvas, boxOf(*this), hasContent ? "btn" : "");
}

Ref<Node> Button::copySelf() const { return make<Button>(*this); }

void Button::onCloned(const Node& original) {
  Control::onCloned(original);
  caption_ = Ref<Label>(static_cast<Label*>(copyOfChild<Node>(caption_, original).get()));
}
