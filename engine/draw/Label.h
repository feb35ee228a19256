// A text in the tree. Its size is right as soon as a setter returns. BitmapLabel is the same with
// characters cut from a picture, so who sets a text need not know which it is.
#pragma once

#include "engine/draw/BitmapFont.h"
#include "engine/draw/Wrap.h"
#include "engine/scene/Node.h"

class Font;

enum class Align { Left, Center, Right };
enum class VerticalAlign { Top, Center, Bottom };

class Label : public Node {
 public:
  explicit Label(std::string_view text = {}, float fontSize = 24, Color color = {});  // centred

  void setText(std::string_view text);  // the same text again costs nothing
  const std::string& getText() const { return text_; }
  void setFontSize(float points);
  float getFontSize() const { return fontSize_; }
  void setFont(std::string_view file);  // "" is the program's own font
  void setTextColor(Color color);
  Color getTextColor() const { return textColor_; }
  void setOutline(Color color, float width);  // width 0: none
  void setShadow(Color color, Vec2 offset);
  // A box of width 0 is as wide as the text; of height 0 as high as its lines. Texts wrap at the
  // width.
  void setBox(Size box);
  void setContentSize(Size size) override { setBox(size); }
  void setAlign(Align align, VerticalAlign vertical = VerticalAlign::Top);
  // What does not fit the box ends in "…"; a box of height 0 then holds one line.
  void setEllipsis(bool on, size_t mostLines = SIZE_MAX);
  void setLineSpacing(float points);
  int lineCount() const { return int(lines_.size()); }
  Vec2 placeOf(size_t character) const;  // its lower left corner; behind the last one the end

  std::string describeSelf() const override { return text_; }

 protected:
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
  virtual float advance(char32_t character) const;  // in points
  virtual float lineHeight() const;
  void arrange();                     // breaks the lines and takes their size
  Vec2 lineStart(size_t line) const;  // its lower left corner

  std::vector<TextLine> lines_;
  Color lowerColor_;    // the text's colour at the foot of a line
  float boldness_ = 0;  // how much wider its strokes are made, in points

 private:
  void drawPass(Canvas& canvas, Vec2 offset, Color top, Color bottom, float outline);
  void shorten(size_t fitting);

  std::string text_;
  Font* font_;
  float fontSize_, spacing_ = 0, outlineWidth_ = 0;
  Color textColor_, outlineColor_, shadowColor_{0, 0, 0, 0};
  Vec2 shadowOffset_;
  Size box_;
  Align align_ = Align::Left;
  VerticalAlign vertical_ = VerticalAlign::Top;
  bool ellipsis_ = false;
  size_t mostLines_ = SIZE_MAX;
  // Characters are painted for the size they are seen at. While that changes they are only scaled.
  float seenPixels_ = 0;
  int paintedPixels_ = 0;
};

// Characters from a bitmap font ("x.fnt") or from a character map (a picture cut into equal cells,
// starting with a given character). A missing one is written in the program's own font, in gold.
class BitmapLabel : public Label {
 public:
  explicit BitmapLabel(std::string_view fontFile, std::string_view text = {});
  BitmapLabel(std::string_view picture, Size cell, char first, std::string_view text = {});

 protected:
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
  float advance(char32_t character) const override;
  float lineHeight() const override;

 private:
  void begin(std::string_view name, float height, std::string_view text);

  std::shared_ptr<const BitmapFont> characters_;  // null when its file is missing
};
