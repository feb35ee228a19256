// What the player types into, at a caret that the keys and a tap move. What it was filled with is
// selected at first: he types over it.
#pragma once

#include "engine/draw/Label.h"
#include "engine/draw/Skin.h"
#include "engine/scene/Focusable.h"
#include "engine/scene/TextInput.h"
#include "engine/ui/Control.h"

class TextField : public Control, public Focusable {
 public:
  explicit TextField(std::string_view placeholder = {}, float fontSize = 24);

  void setText(std::string_view text);  // cut to the length limit; does not tell
  const std::string& getText() const { return text_; }
  void setPlaceholder(std::string_view text, Color color = {160, 160, 160});
  void setPassword(bool masked);      // shown as dots, in a tree printout too
  void setMaxLength(int characters);  // 0: no limit
  void setWrapping(bool on);          // into as many lines as it takes, from the top
  void setFontSize(float points);
  void setTextColor(Color color);
  void setBackground(std::string_view picture, Rect caps = {});
  void setContentSize(Size size) override;
  bool isClipping() const override { return true; }

  void touchEnded(const Touch& touch) override;
  void focus() override;  // a tap does it too; the host shows its keyboard
  void blur();
  bool hasFocus() const;

  // The Director brings what is typed.
  void type(std::string_view text);
  void edit(TextEdit edit);

  std::function<void()> onFocus, onBlur, onChange, onReturn;

  std::string describeSelf() const override;

 protected:
  void clicked() override;
  void draw(Canvas& canvas) override;
  void drawTree(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  void change(std::u32string text, size_t caret);
  void write(std::u32string text, size_t caret);  // the same by the player
  void moveTo(size_t caret);
  void compose(std::string_view text);
  void refresh();
  std::u32string shown() const;  // the text, or dots for it, and what is being composed in it
  float widthOf(size_t characters) const;  // the first of those shown
  Rect caretBox() const;
  size_t nearestTo(Vec2 place) const;                   // the caret that stands there in the label
  float inset() const { return background_ ? 10 : 0; }  // to the text, from both sides

  std::string text_, placeholder_;
  size_t caret_ = 0;         // the characters before it
  std::u32string composed_;  // there, by an input method; not yet text
  float scrolled_ = 0;       // to the left, when there is more than fits
  double movedAt_ = 0;       // the caret blinks from then on
  Color textColor_, placeholderColor_;
  Skin background_;
  Ref<Label> label_;  // the text, its dots or the placeholder
  int maxLength_ = 0;
  bool password_ = false, wraps_ = false;
  bool isOwn_ = false;       // the player has typed it
  bool isSelected_ = false;  // all of it
};
