#include "engine/ui/TextField.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/scene/Director.h"

TextField::TextField(std::string_view placeholder, float fontSize)
    : label_(make<Label>("", fontSize)) {
  Node::setContentSize({fontSize * 10, fontSize * 1.5f});
  label_->setAnchorPoint({0, 0.5f});
  addChild(label_);
  setPlaceholder(placeholder);
}

// --- The text ---

void TextField::setText(std::string_view text) {
  auto characters = decodeUtf8(text);
  std::erase_if(characters, [](char32_t character) { return character < ' '; });  // one line
  if (maxLength_ > 0 && characters.size() > size_t(maxLength_)) characters.resize(maxLength_);
  text_ = encodeUtf8(characters);
  refresh();
}

void TextField::type(std::string_view text) {
  auto before = text_;
  setText(text_ + std::string(text));
  if (text_ != before) tell(onChange);
}

void TextField::eraseLast() {
  auto characters = decodeUtf8(text_);
  if (characters.empty()) return;
  characters.pop_back();
  setText(encodeUtf8(characters));
  tell(onChange);
}

void TextField::setMaxLength(int characters) {
  maxLength_ = characters;
  setText(text_);
}

void TextField::setPassword(bool masked) {
  password_ = masked;
  refresh();
}

std::string TextField::describeSelf() const { return text_.empty() ? "" : label_->getText(); }

// --- The focus ---

void TextField::clicked() {
  focus();
  Control::clicked();
}

void TextField::focus() {
  if (hasFocus()) return;
  director().takeTextFocus(*this, {
                                      .typed = [this](std::string_view text) { type(text); },
                                      .erased = [this] { eraseLast(); },
                                      .returned =
                                          [this] {
                                            tell(onReturn);
                                            blur();
                                          },
                                      .lost = [this] { tell(onBlur); },
                                  });
  tell(onFocus);
}

void TextField::blur() { director().dropTextFocus(*this); }

bool TextField::hasFocus() const { return director().textFocus() == this; }

// --- The look ---

void TextField::setPlaceholder(std::string_view text, Color color) {
  placeholder_ = text;
  placeholderColor_ = color;
  refresh();
}

void TextField::setFontSize(float points) {
  label_->setFontSize(points);
  refresh();
}

void TextField::setTextColor(Color color) {
  textColor_ = color;
  refresh();
}

void TextField::setBackground(std::string_view picture, Rect caps) {
  background_ = {picture, caps};
  refresh();
}

void TextField::setContentSize(Size size) {
  Control::setContentSize(size);
  refresh();
}

// A text that is longer than the field shows its end, where the player types.
void TextField::refresh() {
  const std::string dots = replaceAll(std::string(characterCount(text_), '.'), ".", "●");
  label_->setText(text_.empty() ? placeholder_ : password_ ? dots : text_);
  label_->setTextColor(text_.empty() ? placeholderColor_ : textColor_);
  const float inset = background_ ? 10 : 0;
  const float room = getContentSize().width - 2 * inset, length = label_->getContentSize().width;
  label_->setPosition(inset + (text_.empty() ? 0 : std::min(0.f, room - length)),
                      getContentSize().height / 2);
}

void TextField::draw(Canvas& canvas) {
  background_.draw(canvas, boxOf(*this), "bg");
  if (!hasFocus() || std::fmod(steadySeconds(), 1) > 0.5) return;
  const auto text = label_->getBoundingBox();
  canvas.fill({text_.empty() ? text.x : text.right(), text.y, 2, text.height}, textColor_);
}

Ref<Node> TextField::copySelf() const { return make<TextField>(*this); }

void TextField::onCloned(const Node& original) {
  Control::onCloned(original);
  label_ = Ref<Label>(static_cast<Label*>(twinOf<Node>(label_, original).get()));
  onFocus = onBlur = onChange = onReturn = nullptr;
}
