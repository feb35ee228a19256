#include "engine/ui/Button.h"

Button::Button(std::string_view normal, std::string_view pressed, std::string_view disabled)
    : caption_(make<Label>()) {
  addChild(caption_);
  setPictures(normal, pressed, disabled);
}

void Button::setPictures(std::string_view normal, std::string_view pressed,
                         std::string_view disabled) {
  auto caps = normalSkin_.caps;
  normalSkin_ = {normal, caps};
  pressedSkin_ = {pressed, caps};
  disabledSkin_ = {disabled, caps};
  if (!hasFixedSize_) resize(normalSkin_.size());
}

void Button::setCaps(Rect middle) {
  normalSkin_.caps = pressedSkin_.caps = disabledSkin_.caps = middle;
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
  const bool hasText = !getText().empty() || getChildren().size() > 1;
  (skin ? skin : normalSkin_).draw(canvas, boxOf(*this), hasText ? "btn" : "");
}

Ref<Node> Button::copySelf() const { return make<Button>(*this); }

void Button::onCloned(const Node& original) {
  Control::onCloned(original);
  caption_ = Ref<Label>(static_cast<Label*>(copyOfChild<Node>(caption_, original).get()));
}
