#include "engine/ui/CheckBox.h"

CheckBox::CheckBox(std::string_view background, std::string_view mark) {
  setPictures(background, mark);
}

void CheckBox::setPictures(std::string_view background, std::string_view mark) {
  background_ = background;
  mark_ = mark;
  if (getContentSize().empty()) setContentSize(background_ ? background_.size() : mark_.size());
}

void CheckBox::handleClick() {
  isSelected_ = !isSelected_;
  callIfSet(onChange, isSelected_);
  Control::handleClick();
}

void CheckBox::draw(Canvas& canvas) {
  background_.draw(canvas, boxOf(*this));
  if (isSelected_) mark_.draw(canvas, boxOf(*this));
}

Ref<Node> CheckBox::copySelf() const { return make<CheckBox>(*this); }

void CheckBox::onCloned(const Node& original) {
  Control::onCloned(original);
  onChange = nullptr;
}
