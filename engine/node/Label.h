// Displays a text. Its size is updated immediately by each setter. A BitmapLabel takes the
// characters from a picture, but is used in the same way.
#pragma once

#include "engine/draw/BitmapFont.h"
#include "engine/draw/Wrap.h"
#include "engine/node/Node.h"

class Font;

enum class Align { Left, Center, Right };
enum class VerticalAlign { Top, Center, Bottom };

class Label : public Node {
 public:
  explicit Label(std::string_view text = {}, float fontSize = 24, Color color = {});  // centred

  void setText(std::string_view text);  // does nothing if the text is the same
  const std::string& getText() const { return text_; }
  void setFontSize(float points);
  float getFontSize() const { return fontSize_; }
  void setFont(std::string_view file);  // "" is the program's own font
  void setTextColor(Color color);
  Color getTextColor() const { return textColor_; }
  void setOutline(Color color, float width);  // width 0: none
  void setShadow(Color color, Vec2 offset);
  // Texts wrap at the width of the area. If the width is 0, the area is as wide as the text; if the
  // height is 0, it is as high as the lines.
  void setTextArea(Size size);
  void setContentSize(Size size) override { setTextArea(size); }
  void setAlign(Align align, VerticalAlign verticalAlign = VerticalAlign::Top);
  // Shortens a text that doesn't fit into the area, and ends it with "…". If the height of the area
  // is 0, only one line fits.
  void setEllipsis(bool isOn, size_t maxLines = SIZE_MAX);
  void setLineSpacing(float points);
  int lineCount() const { return int(lines_.size()); }
  // The lower left corner, in the label's coordinates; after the last character: the end.
  Vec2 characterPosition(size_t characterIndex) const;

  std::string describeSelf() const override { return text_; }

 protected:
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
  virtual float characterWidth(char32_t character) const;  // in points
  virtual float lineHeight() const;
  void arrange();                             // wraps the text and updates the size
  Vec2 linePosition(size_t lineIndex) const;  // its lower left corner

  std::vector<TextLine> lines_;
  Color textBottomColor_;       // at the bottom of each line; textColor_ is at the top
  float extraStrokeWidth_ = 0;  // how much wider its strokes are made, in points

 private:
  void drawTextLayer(Canvas& canvas, Vec2 offset, Color topColor, Color bottomColor,
                     float strokeWidth);
  void shorten(size_t visibleLineCount);

  std::string text_;
  Font* font_;
  float fontSize_, lineSpacing_ = 0, outlineWidth_ = 0;
  Color textColor_, outlineColor_, shadowColor_{0, 0, 0, 0};
  Vec2 shadowOffset_;
  Size textAreaSize_;
  Align align_ = Align::Left;
  VerticalAlign verticalAlign_ = VerticalAlign::Top;
  bool isEllipsisOn_ = false;
  size_t maxLines_ = SIZE_MAX;
  // Characters are rasterized for the displayed size. While that changes, they are only scaled.
  float displayedFontPixels_ = 0;
  int rasterizedFontPixels_ = 0;
};

// Takes its characters from a bitmap font ("x.fnt"), or from a picture that is cut into equal
// cells, starting with a given character. If the file is missing, uses the default font in gold or
// silver.
class BitmapLabel : public Label {
 public:
  explicit BitmapLabel(std::string_view fontFile, std::string_view text = {});
  BitmapLabel(std::string_view picture, Size cellSize, char firstCharacter,
              std::string_view text = {});

 protected:
  void draw(Canvas& canvas) override;
  Ref<Node> copySelf() const override;
  float characterWidth(char32_t character) const override;
  float lineHeight() const override;

 private:
  void initialize(std::string_view fileName, float characterHeight, std::string_view text);

  std::shared_ptr<const BitmapFont> bitmapFont_;  // null when its file is missing
};
