/*
 * Edits a text and shows it with a label. The text changes only in changeText(), which limits its
 * length and moves the caret, and moving the caret refreshes the label. focus() gives the Director
 * callbacks for typed text, editing keys and the unfinished text of an input method. That
 * unfinished text is displayed at the caret but isn't part of the text yet. Caret positions count
 * characters, not bytes.
 */
#include "engine/ui/TextField.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/draw/Font.h"
#include "engine/scene/Director.h"

namespace {

// moveCaretTo() limits it to the length of the text, and widthBefore() measures the whole text
// with it.
constexpr size_t kEndOfText = SIZE_MAX;
constexpr float kCaretWidth = 2;

// Removes control characters without a replacement: "a\nb" becomes "ab".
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
  // Doesn't call onChange, unlike changes by the player.
  changeText(inOneLine(text), kEndOfText);
  isTypedByPlayer_ = false;
}

void TextField::changeText(std::u32string text, size_t caretIndex) {
  // Cut while the text is still in characters, so no UTF-8 sequence is split.
  if (maxLength_ > 0 && text.size() > size_t(maxLength_)) text.resize(maxLength_);
  text_ = encodeUtf8(text);
  unfinishedText_.clear();
  moveCaretTo(caretIndex);
}

void TextField::changeTextByPlayer(std::u32string text, size_t caretIndex) {
  const std::string previousText = text_;
  changeText(std::move(text), caretIndex);
  isTypedByPlayer_ = true;
  // Typing into a full field, for example, changes nothing and isn't reported.
  if (text_ != previousText) callIfSet(onChange);
}

void TextField::insertText(std::string_view text) {
  std::u32string typedText = inOneLine(text);
  if (typedText.empty()) return;
  if (isAllSelected_) return changeTextByPlayer(typedText, kEndOfText);
  std::u32string characters = decodeUtf8(text_);
  // Shortens the typed text, as changeText() would cut the end of the existing one instead. With 8
  // of 10 characters used, 2 of 5 typed ones are kept. The text is never longer than the limit, so
  // the subtraction can't wrap around.
  if (maxLength_ > 0) typedText.resize(std::min(typedText.size(), maxLength_ - characters.size()));
  changeTextByPlayer(characters.insert(caretIndex_, typedText), caretIndex_ + typedText.size());
}

void TextField::applyEdit(TextEdit edit) {
  const auto eraseAt = [this](size_t index) {
    if (isAllSelected_) return changeTextByPlayer({}, 0);
    std::u32string characters = decodeUtf8(text_);
    if (index < characters.size()) changeTextByPlayer(characters.erase(index, 1), index);
  };
  switch (edit) {
    case TextEdit::Backspace:
      // At the start of the text the index wraps around to the largest value, which eraseAt()
      // ignores unless everything is selected.
      return eraseAt(caretIndex_ - 1);
    case TextEdit::Delete:
      return eraseAt(caretIndex_);
    case TextEdit::Left:
      return moveCaretTo(isAllSelected_ ? 0 : caretIndex_ - std::min<size_t>(caretIndex_, 1));
    case TextEdit::Right:
      return moveCaretTo(caretIndex_ + 1);
    case TextEdit::Up:
      // Looks for the character nearest to a point one line higher. In a single line the caret
      // stays where it is.
      return moveCaretTo(
          caretIndexNearestTo(label_->characterPosition(caretIndex_) + Vec2{0, caretBox().height}));
    case TextEdit::Down:
      return moveCaretTo(
          caretIndexNearestTo(label_->characterPosition(caretIndex_) - Vec2{0, caretBox().height}));
    case TextEdit::Home:
      return moveCaretTo(0);
    case TextEdit::End:
      return moveCaretTo(kEndOfText);
    case TextEdit::SelectAll:
      moveCaretTo(kEndOfText);
      // Set last, as moveCaretTo() clears the selection.
      isAllSelected_ = !text_.empty();
      return;
    case TextEdit::NextField:
    case TextEdit::PreviousField:
      return;  // the Director handles these
  }
}

void TextField::moveCaretTo(size_t caretIndex) {
  caretIndex_ = std::min(caretIndex, characterCount(text_));
  isAllSelected_ = false;
  // Restarts the blinking, so the caret is visible right after each move.
  caretMovedAt_ = steadySeconds();
  refresh();
}

void TextField::setUnfinishedText(std::string_view text) {
  // Without this, an empty notification would clear the selection.
  if (text.empty() && unfinishedText_.empty()) return;
  // Unfinished text replaces the selection, just as typed text does.
  if (isAllSelected_) changeTextByPlayer({}, 0);
  unfinishedText_ = decodeUtf8(text);
  moveCaretTo(caretIndex_);
}

void TextField::setMaxLength(int characters) {
  maxLength_ = characters;
  // Cuts a text that is already too long.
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

// Uses the label's text, so a password appears as dots, but leaves out the placeholder.
std::string TextField::describeSelf() const { return text_.empty() ? "" : label_->getText(); }

// --- The focus ---

void TextField::handleClick() {
  focus();
  Control::handleClick();
}

// Moves the caret to the touch. But the first tap selects the whole text, unless the player has
// typed it.
void TextField::touchEnded(const Touch& touch) {
  // Must be read before the base class handles the touch, as that may end the press and give the
  // field the focus.
  const bool movesCaret = (hasFocus() || isTypedByPlayer_) && isTrackedTouch(touch) && isPressed();
  Control::touchEnded(touch);
  if (!movesCaret || !hasFocus()) return;
  moveCaretTo(caretIndexNearestTo(label_->convertToNodeSpace(touch.point) -
                                  Vec2{0, caretBox().height / 2}));
}

void TextField::focus() {
  if (hasFocus() || !isEnabled()) return;
  const auto enterPressed = [this] {
    if (isWrapping_) return;  // Enter does nothing in a field with several lines
    if (onEnterKey) return callIfSet(onEnterKey);
    dropFocus();  // passes the key to the window, which may reject the text
    director().handleKey(Key::Enter);
    // Takes the focus back if the field is still on screen and the key hasn't moved the focus to
    // another field.
    if (isRunning() && !director().focusedField()) focus();
  };
  const auto focusLost = [this] {
    insertText(encodeUtf8(unfinishedText_));  // keeps what an input method hasn't finished
    callIfSet(onFocusLost);
  };
  const auto getSelectedText = [this] {
    // A password isn't handed out, even if it is selected.
    return isAllSelected_ && !isPassword_ ? text_ : std::string();
  };
  const auto getCaretBox = [this] {
    const Rect box = caretBox();
    // Converts both corners, so that the size follows the scale of the field.
    const Vec2 lowerLeft = convertToWorldSpace({box.x, box.y}),
               size = convertToWorldSpace({box.right(), box.top()}) - lowerLeft;
    return Rect{lowerLeft.x, lowerLeft.y, size.x, size.y};
  };
  director().giveTextFocus(
      *this, {.typed = [this](std::string_view text) { insertText(text); },
              .unfinishedTextChanged = [this](std::string_view text) { setUnfinishedText(text); },
              .editRequested = [this](TextEdit edit) { this->applyEdit(edit); },
              .getSelectedText = getSelectedText,
              .enterPressed = enterPressed,
              .focusLost = focusLost,
              .getCaretBox = getCaretBox});
  applyEdit(TextEdit::SelectAll);
  callIfSet(onFocus);
}

void TextField::dropFocus() { director().dropTextFocus(*this); }

bool TextField::hasFocus() const { return director().focusedField() == this; }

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

void TextField::setBackground(std::string_view picture, Rect stretchedArea) {
  background_ = {picture, stretchedArea};
  refresh();
}

void TextField::setContentSize(Size size) {
  Control::setContentSize(size);
  refresh();
}

std::u32string TextField::displayedText() const {
  std::u32string text = decodeUtf8(text_);
  // One dot per character, so caret positions remain valid.
  if (isPassword_) text.assign(text.size(), U'●');
  // insert() throws if the caret is beyond the text, so a shorter text needs moveCaretTo() before
  // the next refresh().
  return text.insert(caretIndex_, unfinishedText_);
}

// Indexes count in the displayed text, including the unfinished part.
float TextField::widthBefore(size_t characterIndex) const {
  float width = 0;
  for (const char32_t character : displayedText().substr(0, characterIndex))
    width += fonts().get().relativeWidth(character) * label_->getFontSize();
  return width;
}

Rect TextField::caretBox() const {
  const Rect textBox = label_->getBoundingBox();
  // The caret stands behind the unfinished text.
  const Vec2 caretPosition = label_->characterPosition(caretIndex_ + unfinishedText_.size());
  return {textBox.x + caretPosition.x, textBox.y + caretPosition.y, kCaretWidth,
          textBox.height / float(label_->lineCount())};
}

size_t TextField::caretIndexNearestTo(Vec2 point) const {
  const auto distance = [&](size_t index) {
    constexpr float kLineWeight = 1000;
    const Vec2 offset = label_->characterPosition(index) - point;
    return std::abs(offset.y) * kLineWeight + std::abs(offset.x);
  };
  size_t nearestIndex = 0;
  // Includes the place after the last character.
  for (size_t index = 1; index <= characterCount(text_); ++index)
    if (distance(index) < distance(nearestIndex)) nearestIndex = index;
  return nearestIndex;
}

// If the text is longer than the field, displays the part around the caret.
void TextField::refresh() {
  const std::u32string text = displayedText();
  label_->setText(text.empty() ? placeholder_ : encodeUtf8(text));
  label_->setTextColor(text.empty() ? placeholderColor_ : textColor_);
  // Leaves room for the caret behind the last character. The width must not be negative, or the
  // lower limit of the clamp below could exceed the upper one.
  const float availableWidth = std::max(0.f, getContentSize().width - 2 * inset() - kCaretWidth),
              caretX = widthBefore(caretIndex_ + unfinishedText_.size());
  label_->setAnchorPoint({0, isWrapping_ ? 1 : 0.5f});
  label_->setTextArea({isWrapping_ ? availableWidth : 0, 0});
  if (isWrapping_) return label_->setPosition(inset(), getContentSize().height - inset());
  // Scrolls only as far as the caret needs. With 100 points available and the caret at 250, an
  // offset of 0 becomes 150; with the caret at 0 it returns to 0.
  scrollOffset_ = std::clamp(scrollOffset_, std::max(0.f, caretX - availableWidth), caretX);
  // Leaves no gap on the right after deleting: a text of 120 points in 100 is scrolled by 20 at
  // most.
  scrollOffset_ = std::min(scrollOffset_, std::max(0.f, widthBefore(kEndOfText) - availableWidth));
  label_->setPosition(inset() - scrollOffset_, getContentSize().height / 2);
}

void TextField::drawTree(Canvas& canvas) {
  const auto [width, height] = getContentSize();
  // Drawn before the clip is set, so the background reaches the edges and only the text is cut at
  // the inset.
  background_.draw(canvas, boxOf(*this), "bg");
  canvas.pushClip({inset(), 0, width - 2 * inset(), height});
  Control::drawTree(canvas);
  canvas.popClip();
}

void TextField::draw(Canvas& canvas) {
  if (!hasFocus()) return;
  const Rect textBox = label_->getBoundingBox(), caretArea = caretBox();
  if (isAllSelected_) canvas.fill(textBox, textColor_.faded(0.3f));
  // Underlines each character separately, as the unfinished text may continue in the next line.
  for (size_t index = caretIndex_; index < caretIndex_ + unfinishedText_.size(); ++index) {
    const Vec2 position = label_->characterPosition(index);
    canvas.fill({textBox.x + position.x, textBox.y + position.y,
                 widthBefore(index + 1) - widthBefore(index), 2},
                textColor_);
  }
  // Visible in the first half of each second since the last move.
  if (std::fmod(steadySeconds() - caretMovedAt_, 1) < 0.5) canvas.fill(caretArea, textColor_);
}

Ref<Node> TextField::copySelf() const { return make<TextField>(*this); }

void TextField::onCloned(const Node& original) {
  Control::onCloned(original);
  // Without this, the copy would change the label of the original.
  label_ = Ref<Label>(static_cast<Label*>(copyOfChild<Node>(label_, original).get()));
  onFocus = onFocusLost = onChange = onEnterKey = nullptr;
}
