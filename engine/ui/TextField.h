// A line that the player types into.
#pragma once

#include "engine/draw/Label.h"
#include "engine/draw/Skin.h"
#include "engine/ui/Control.h"

class TextField : public Control {
 public:
  explicit TextField(std::string_view placeholder = {}, float fontSize = 24);

  void setText(std::string_view text);  // cut to the length limit; does not tell
  const std::string& getText() const { return text_; }
  void setPlaceholder(std::string_view text, Color color = {160, 160, 160});
  void setPassword(bool masked);      // shown as dots, in a tree printout too
  void setMaxLength(int characters);  // 0: no limit
  void setFontSize(float points);
  void setTextColor(Color color);
  void setBackground(std::string_view picture, Rect caps = {});
  void setContentSize(Size size) override;
  bool isClipping() const override { return true; }

  void focus();  // a tap does it too; the host shows its keyboard
  void blur();
  bool hasFocus() const;

  // The Director brings what is typed.
  void type(std::string_view text);
  void eraseLast();

  std::function<void()> onFocus, onBlur, onChange, onReturn;

  std::string describeSelf() const override;

 protected:
  void clicked() override;
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
  void onCloned(const Node& original) override;

 private:
  void refresh();

  std::string text_, placeholder_;
  Color textColor_, placeholderColor_;
  Skin background_;
  Ref<Label> label_;  // the text, its dots or the placeholder
  int maxLength_ = 0;
  bool password_ = false;
};
