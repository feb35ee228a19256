#include "engine/ui/TextField.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/draw/Font.h"
#include "engine/scene/Director.h"

namespace {

constexpr size_t kEndOfText = SIZE_MAX;
constexpr float kCaretWidth = 2;

std::u32string inOneLine(std::string_view text) {
  auto characters = decodeUtf8(text);
  std::erase_if(characters, [](char32_t character) { return character < ' '; });
  return characters;
}

}  // namespace

TextField::TextField(std::string_view placeholder, float fontSize)
    : label_(make<Label>("", fontSize)) {
  Node::setContentSize({fontSize * 10, fontSize * 1.5f});
  label_->setAnchorPoint({0, 0.5f});
  addChild(label_);
  setPlaceholder(placeholder);
}

// --- The text ---

void TextField::setText(std::string_view text) {
  change(inOneLine(text), kEndOfText);
  isTyped_ = false;
}

void TextField::change(std::u32string text, size_t caret) {
  if (maxLength_ > 0 && text.size() > size_t(maxLength_)) text.resize(maxLength_);
  text_ = encodeUtf8(text);
  composedText_.clear();
  moveCaretTo(caret);
}

void TextField::changeByPlayer(std::u32string text, size_t caret) {
  const std::string previousText = text_;
  change(std::move(text), caret);
  isTyped_ = true;
  if (text_ != previousText) callIfSet(onChange);
}

void TextField::type(std::string_view text) {
  std::u32string typed = inOneLine(text);
  if (typed.empty()) return;
  if (isSelected_) return changeByPlayer(typed, kEndOfText);
  std::u32string characters = decodeUtf8(text_);
  if (maxLength_ > 0) typed.resize(std::min(typed.size(), maxLength_ - characters.size()));
  changeByPlayer(characters.insert(caret_, typed), caret_ + typed.size());
}

void TextField::edit(TextEdit edit) {
  const auto erase = [this](size_t index) {
    if (isSelected_) return changeByPlayer({}, 0);
    std::u32string characters = decodeUtf8(text_);
    if (index < characters.size()) changeByPlayer(characters.erase(index, 1), index);
  };
  switch (edit) {
    case TextEdit::Erase:
      return erase(caret_ - 1);
    case TextEdit::Delete:
      return erase(caret_);
    case TextEdit::Left:
      return moveCaretTo(isSelected_ ? 0 : caret_ - std::min<size_t>(caret_, 1));
    case TextEdit::Right:
      return moveCaretTo(caret_ + 1);
    case TextEdit::Up:
      return moveCaretTo(caretNearestTo(label_->positionOf(caret_) + Vec2{0, caretBox().height}));
    case TextEdit::Down:
      return moveCaretTo(caretNearestTo(label_->positionOf(caret_) - Vec2{0, caretBox().height}));
    case TextEdit::Home:
      return moveCaretTo(0);
    case TextEdit::End:
      return moveCaretTo(kEndOfText);
    case TextEdit::All:
      moveCaretTo(kEndOfText);
      isSelected_ = !text_.empty();
      return;
    case TextEdit::Next:
    case TextEdit::Previous:
      return;  // the Director handles these
  }
}

void TextField::moveCaretTo(size_t caret) {
  caret_ = std::min(caret, characterCount(text_));
  isSelected_ = false;
  caretMovedAt_ = steadySeconds();
  refresh();
}

void TextField::compose(std::string_view text) {
  if (text.empty() && composedText_.empty()) return;
  if (isSelected_) changeByPlayer({}, 0);
  composedText_ = decodeUtf8(text);
  moveCaretTo(caret_);
}

void TextField::setMaxLength(int characters) {
  maxLength_ = characters;
  setText(text_);
}

void TextField::setPassword(bool isPassword) {
  isPassword_ = isPassword;
  refresh();
}

void TextField::setWrapping(bool isWrapping) {
  isWrapping_ = isWrapping;
  refresh();
}

std::string TextField::describeSelf() const { return text_.empty() ? "" : label_->getText(); }

// --- The focus ---

void TextField::clicked() {
  focus();
  Control::clicked();
}

// Moves the caret to the touch. But the first tap selects the whole text, unless the player has
// typed it.
void TextField::touchEnded(const Touch& touch) {
  const bool isTapped = (hasFocus() || isTyped_) && follows(touch) && isPressed();
  Control::touchEnded(touch);
  if (!isTapped || !hasFocus()) return;
  moveCaretTo(
      caretNearestTo(label_->convertToNodeSpace(touch.point) - Vec2{0, caretBox().height / 2}));
}

void TextField::focus() {
  if (hasFocus() || !isEnabled()) return;
  const auto returned = [this] {
    if (isWrapping_) return;  // Enter does nothing in a field with several lines
    if (onReturn) return callIfSet(onReturn);
    blur();  // passes the key to the window, which may reject the text
    director().keyReleased(Key::Enter);
    if (isRunning() && !director().textFocus()) focus();
  };
  const auto lost = [this] {
    type(encodeUtf8(composedText_));  // keeps what an input method hasn't finished
    callIfSet(onBlur);
  };
  const auto selected = [this] { return isSelected_ && !isPassword_ ? text_ : std::string(); };
  const auto suggestionBox = [this] {
    const Rect box = caretBox();
    const Vec2 low = convertToWorldSpace({box.x, box.y}),
               size = convertToWorldSpace({box.right(), box.top()}) - low;
    return Rect{low.x, low.y, size.x, size.y};
  };
  director().takeTextFocus(*this, {.typed = [this](std::string_view text) { type(text); },
                                   .composed = [this](std::string_view text) { compose(text); },
                                   .edited = [this](TextEdit edit) { this->edit(edit); },
                                   .selected = selected,
                                   .returned = returned,
                                   .lost = lost,
                                   .suggestionBox = suggestionBox});
  edit(TextEdit::All);
  callIfSet(onFocus);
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

std::u32string TextField::displayedText() const {
  std::u32string text = decodeUtf8(text_);
  if (isPassword_) text.assign(text.size(), U'●');
  return text.insert(caret_, composedText_);
}

float TextField::widthOf(size_t characters) const {
  float width = 0;
  for (const char32_t character : displayedText().substr(0, characters))
    width += fonts().get().relativeAdvance(character) * label_->getFontSize();
  return width;
}

Rect TextField::caretBox() const {
  const Rect textBox = label_->getBoundingBox();
  const Vec2 caretPosition = label_->positionOf(caret_ + composedText_.size());
  return {textBox.x + caretPosition.x, textBox.y + caretPosition.y, kCaretWidth,
          textBox.height / float(label_->lineCount())};
}

size_t TextField::caretNearestTo(Vec2 point) const {
  const auto distance = [&](size_t character) {
    constexpr float kLineWeight = 1000;
    const Vec2 offset = label_->positionOf(character) - point;
    return std::abs(offset.y) * kLineWeight + std::abs(offset.x);
  };
  size_t nearest = 0;
  for (size_t character = 1; character <= characterCount(text_); ++character)
    if (distance(character) < distance(nearest)) nearest = character;
  return nearest;
}

// If the text is longer than the field, displays the part around the caret.
void TextField::refresh() {
  const std::u32string text = displayedText();
  label_->setText(text.empty() ? placeholder_ : encodeUtf8(text));
  label_->setTextColor(text.empty() ? placeholderColor_ : textColor_);
  const float availableWidth = std::max(0.f, getContentSize().width - 2 * inset() - kCaretWidth),
              caretX = widthOf(caret_ + composedText_.size());
  label_->setAnchorPoint({0, isWrapping_ ? 1 : 0.5f});
  label_->setBox({isWrapping_ ? availableWidth : 0, 0});
  if (isWrapping_) return label_->setPosition(inset(), getContentSize().height - inset());
  scrollOffset_ = std::clamp(scrollOffset_, std::max(0.f, caretX - availableWidth), caretX);
  scrollOffset_ = std::min(scrollOffset_, std::max(0.f, widthOf(kEndOfText) - availableWidth));
  label_->setPosition(inset() - scrollOffset_, getContentSize().height / 2);
}

void TextField::drawTree(Canvas& canvas) {
  const auto [width, height] = getContentSize();
  background_.draw(canvas, boxOf(*this), "bg");
  canvas.pushClip({inset(), 0, width - 2 * inset(), height});
  Control::drawTree(canvas);
  canvas.popClip();
}

void TextField::draw(Canvas& canvas) {
  if (!hasFocus()) return;
  const Rect textBox = label_->getBoundingBox(), caret = caretBox();
  if (isSelected_) canvas.fill(textBox, textColor_.faded(0.3f));
  for (size_t character = caret_; character < caret_ + composedText_.size(); ++character) {
    const Vec2 position = label_->positionOf(character);
    canvas.fill({textBox.x + position.x, textBox.y + position.y,
                 widthOf(character + 1) - widthOf(character), 2},
                textColor_);
  }
  if (std::fmod(steadySeconds() - caretMovedAt_, 1) < 0.5) canvas.fill(caret, textColor_);
}

Ref<Node> TextField::copySelf() const { return make<TextField>(*this); }

void TextField::onCloned(const Node& original) {
  Control::onCloned(original);
  label_ = Ref<Label>(static_cast<Label*>(copyOfChild<Node>(label_, original).get()));
  onFocus = onBlur = onChange = onReturn = nullptr;
}
