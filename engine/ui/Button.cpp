#include "engine/ui/Button.h"

Button::Button(std::string_view normal, std::string_view pressed, std::string_view disabled)
    : caption_(make<Label>()) {
  addChild(caption_);
  setPictures(normal, pressed, disabled);
}

void Button::setPictures(std::string_view normal, std::string_view pressed,
                         std::string_view disabled) {
  auto caps = normal_.caps;
  normal_ = {normal, caps};
  pressed_ = {pressed, caps};
  disabled_ = {disabled, caps};
  if (!sizeFixed_) resize(normal_.size());
}

void Button::setCaps(Rect middle) { normal_.caps = pressed_.caps = disabled_.caps = middle; }

void Button::setContentSize(Size size) {
  sizeFixed_ = true;
  resize(size);
}

// The caption keeps its distance from the middle.
void Button::resize(Size size) {
  auto before = getContentSize();
  Node::setContentSize(size);
  caption_->setPosition(caption_->getPosition() +
                        Vec2{size.width - before.width, size.height - before.height} / 2);
}

void Button::draw(Canvas& canvas) {
  auto& skin = !isBright() ? disabled_ : isPressed() ? pressed_ : normal_;
  const bool written = !getText().empty() || getChildren().size() > 1;
  (skin ? skin : normal_).draw(canvas, boxOf(*this), written ? "btn" : "");
}

Ref<Node> Button::copySelf() const { return make<Button>(*this); }

void Button::onCloned(const Node& original) {
  Control::onCloned(original);
  caption_ = Ref<Label>(static_cast<Label*>(copyOfChild<Node>(caption_, original).get()));
}
