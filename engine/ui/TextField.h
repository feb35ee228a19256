// A text input field. Keys and taps move its caret. A text that the program has set is selected
// first, so that typing replaces it.
#pragma once

#include "engine/draw/Skin.h"
#include "engine/node/Label.h"
#include "engine/scene/Focusable.h"
#include "engine/scene/TextInput.h"
#include "engine/ui/Control.h"

class TextField : public Control, public Focusable {
 public:
  explicit TextField(std::string_view placeholder = {}, float fontSize = 24);

  void setText(std::string_view text);  // cut to the maximum length; doesn't call onChange
  const std::string& getText() const { return text_; }
  void setPlaceholder(std::string_view text, Color color = {160, 160, 160});
  void setPassword(bool isPassword);  // displays dots, also when the tree is printed
  void setMaxLength(int characters);  // 0: no limit
  void setWrapping(bool isWrapping);  // into as many lines as necessary, from the top
  void setFontSize(float points);
  void setTextColor(Color color);
  void setBackground(std::string_view picture, Rect stretchedArea = {});
  void setContentSize(Size size) override;
  bool isClipping() const override { return true; }

  void touchEnded(const Touch& touch) override;
  void focus() override;  // a tap does the same; a phone opens its keyboard
  void dropFocus();
  bool hasFocus() const;

  // Called by the Director.
  void insertText(std::string_view text);
  void applyEdit(TextEdit edit);

  std::function<void()> onFocus, onFocusLost, onChange, onEnterKey;

  std::string describeSelf() const override;

 protected:
  void handleClick() override;
  void draw(Canvas& canvas) override;
  void drawTree(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  void changeText(std::u32string text, size_t caretIndex);
  // The same by the player: calls onChange.
  void changeTextByPlayer(std::u32string text, size_t caretIndex);
  void moveCaretTo(size_t caretIndex);
  void setUnfinishedText(std::string_view text);
  void refresh();
  std::u32string displayedText() const;  // the text, or dots for it, with the unfinished input
  float widthBefore(size_t characterIndex) const;  // of the displayed text
  Rect caretBox() const;
  size_t caretIndexNearestTo(Vec2 point) const;         // the point is in the label's coordinates
  float inset() const { return background_ ? 10 : 0; }  // to the text, from both sides

  std::string text_, placeholder_;
  size_t caretIndex_ = 0;          // number of characters before it
  std::u32string unfinishedText_;  // unfinished input at the caret, from an input method
  float scrollOffset_ = 0;         // to the left, if the text is too long
  double caretMovedAt_ = 0;        // the caret blinks from then on
  Color textColor_, placeholderColor_;
  Skin background_;
  Ref<Label> label_;  // the text, its dots or the placeholder
  int maxLength_ = 0;
  bool isPassword_ = false, isWrapping_ = false;
  bool isTypedByPlayer_ = false;
  bool isAllSelected_ = false;
};
