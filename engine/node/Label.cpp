/*
 * Wraps a text into lines, places them in the text area and draws their characters. Setters that
 * change the measurements call arrange(), which fills lines_ and sets the node's size;
 * linePosition() and the drawing rely on that result. Alignment and colours are read only when
 * they are needed, so their setters don't arrange again. BitmapLabel overrides characterWidth()
 * and lineHeight(), so the same layout code works with the measures of its pictures.
 */
#include "engine/node/Label.h"

#include <cmath>

#include "engine/core/Text.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Font.h"

namespace {

constexpr int kMaxFontPixels = 256;  // larger ones are scaled up

}  // namespace

Label::Label(std::string_view text, float fontSize, Color color)
    : textBottomColor_(color),
      text_(text),
      font_(&fonts().get()),
      fontSize_(fontSize),
      textColor_(color) {
  setAnchorPoint({0.5f, 0.5f});
  // During this constructor, virtual calls reach only Label's own measures. A BitmapLabel
  // therefore has to be arranged again by initialize().
  arrange();
}

void Label::setText(std::string_view text) {
  if (text == text_) return;
  text_ = text;
  arrange();
}

void Label::setFontSize(float points) {
  fontSize_ = points;
  arrange();
}

void Label::setFont(std::string_view file) {
  font_ = &fonts().get(file);
  arrange();
}

void Label::setTextColor(Color color) { textColor_ = textBottomColor_ = color; }

void Label::setOutline(Color color, float width) {
  outlineColor_ = color;
  outlineWidth_ = width;
}

void Label::setShadow(Color color, Vec2 offset) {
  shadowColor_ = color;
  shadowOffset_ = offset;
}

void Label::setTextArea(Size size) {
  textAreaSize_ = size;
  arrange();
}

void Label::setAlign(Align align, VerticalAlign verticalAlign) {
  align_ = align;
  verticalAlign_ = verticalAlign;
}

void Label::setEllipsis(bool isOn, size_t maxLines) {
  isEllipsisOn_ = isOn;
  maxLines_ = maxLines;
  arrange();
}

void Label::setLineSpacing(float points) {
  lineSpacing_ = points;
  arrange();
}

// --- Lines ---

float Label::characterWidth(char32_t character) const {
  return font_->relativeWidth(character) * fontSize_ + extraStrokeWidth_;
}

float Label::lineHeight() const { return Font::kRelativeLineHeight * fontSize_; }

void Label::arrange() {
  lines_ = wrapText(decodeUtf8(text_), textAreaSize_.width,
                    [this](char32_t c) { return characterWidth(c); });
  float lineStep = lineHeight() + lineSpacing_;
  // The last line has no spacing below it, so one spacing is added to the height before dividing.
  // With lines of 25, a spacing of 5 and a height of 100, 105 / 30 gives 3 lines. A height of 0
  // still gives 1.
  if (isEllipsisOn_ && textAreaSize_.width > 0 && lineStep > 0)
    shorten(std::min(maxLines_,
                     size_t(std::max(1.f, (textAreaSize_.height + lineSpacing_) / lineStep))));
  float maxWidth = 0;
  for (auto& line : lines_) maxWidth = std::max(maxWidth, line.width);
  // Must be Node's version: Label's override calls setTextArea(), which would call arrange() again
  // without end.
  Node::setContentSize({textAreaSize_.width > 0 ? textAreaSize_.width : maxWidth,
                        textAreaSize_.height > 0 ? textAreaSize_.height
                                                 : lineStep * float(lines_.size()) - lineSpacing_});
}

void Label::shorten(size_t visibleLineCount) {
  if (lines_.size() <= visibleLineCount) return;
  lines_.resize(visibleLineCount);
  auto& lastLine = lines_.back();
  const float ellipsisWidth = characterWidth(U'…');
  // With a width of 100, an ellipsis of 10 and a line of 96, removing a character of 8 is enough:
  // 88 + 10 fits. In a very narrow area only the ellipsis remains. The width is kept up to date
  // because linePosition() aligns by it.
  while (!lastLine.text.empty() && lastLine.width + ellipsisWidth > textAreaSize_.width) {
    lastLine.width -= characterWidth(lastLine.text.back());
    lastLine.text.pop_back();
  }
  lastLine.text += U'…';
  lastLine.width += ellipsisWidth;
}

Vec2 Label::linePosition(size_t lineIndex) const {
  auto [width, height] = getContentSize();
  float lineStep = lineHeight() + lineSpacing_,
        freeHeight = height - (lineStep * float(lines_.size()) - lineSpacing_);
  float spaceFractionBefore = align_ == Align::Left ? 0 : align_ == Align::Center ? 0.5f : 1;
  float spaceFractionAbove = verticalAlign_ == VerticalAlign::Top      ? 0
                             : verticalAlign_ == VerticalAlign::Center ? 0.5f
                                                                       : 1;
  // The y axis points up, so lines are placed downwards from the top. With a height of 100 and two
  // lines of 20 with a spacing of 10, 50 is free; centred, the lines start at y = 55 and 25.
  return {(width - lines_[lineIndex].width) * spaceFractionBefore,
          height - freeHeight * spaceFractionAbove - lineStep * float(lineIndex) - lineHeight()};
}

Vec2 Label::characterPosition(size_t characterIndex) const {
  // Finds the last line that starts at or before the character.
  size_t lineIndex = lines_.size() - 1;
  while (lineIndex > 0 && lines_[lineIndex].startIndex > characterIndex) --lineIndex;
  Vec2 position = linePosition(lineIndex);
  const size_t startIndex = lines_[lineIndex].startIndex;
  // The text is decoded first because the indexes count characters, not UTF-8 bytes. It is the
  // full text, so characters cut off by an ellipsis still get positions, continuing to the right
  // of the last line.
  for (const char32_t character : decodeUtf8(text_).substr(startIndex, characterIndex - startIndex))
    position.x += characterWidth(character);
  return position;
}

// --- Drawing ---

void Label::draw(Canvas& canvas) {
  float fontPixels = canvas.pixelsPerPoint() * fontSize_;
  // The negated comparison also catches NaN, which couldn't be rounded to a pixel size below.
  if (!(fontPixels > 0)) return;  // scaled to nothing
  // The exchange runs only when the canvas isn't redrawing, so a redraw neither counts as a stable
  // size nor replaces the remembered one.
  const bool isSizeStable =
      !canvas.isRedrawing() && fontPixels == std::exchange(displayedFontPixels_, fontPixels);
  // A changing size keeps the old characters within limits: those rasterized at 40 pixels are
  // scaled for sizes from 24 to 60, and replaced beyond that.
  if (isSizeStable || rasterizedFontPixels_ == 0 || fontPixels > rasterizedFontPixels_ * 1.5f ||
      fontPixels < rasterizedFontPixels_ * 0.6f)
    rasterizedFontPixels_ = std::clamp(int(std::lround(fontPixels)), 1, kMaxFontPixels);

  // Layers are drawn from back to front. The shadow includes the outline's width, so it has the
  // shape of the whole outlined text.
  if (shadowColor_.a > 0)
    drawTextLayer(canvas, shadowOffset_, shadowColor_, shadowColor_,
                  outlineWidth_ + extraStrokeWidth_);
  if (outlineWidth_ > 0)
    drawTextLayer(canvas, {}, outlineColor_, outlineColor_, outlineWidth_ + extraStrokeWidth_);
  drawTextLayer(canvas, {}, textColor_, textBottomColor_, extraStrokeWidth_);
}

void Label::drawTextLayer(Canvas& canvas, Vec2 offset, Color topColor, Color bottomColor,
                          float strokeWidth) {
  const float pointsPerPixel =
      fontSize_ / float(rasterizedFontPixels_);  // the size of a rasterized pixel
  // A stroke of 1.5 points at 0.5 points per pixel is 3 pixels, so 12 quarter pixels.
  const int outlineQuarterPixels = int(std::lround(strokeWidth / pointsPerPixel * 4));
  const float height = lineHeight();
  for (size_t i = 0; i < lines_.size(); ++i) {
    auto bottomLeft = linePosition(i) + offset;
    auto baselineStart = canvas.movedToWholePixel(
        {bottomLeft.x, bottomLeft.y + Font::kRelativeBaseline * fontSize_});
    float filledWidth = 0;
    for (auto character : lines_[i].text) {
      auto& glyph = font_->glyph(character, rasterizedFontPixels_, outlineQuarterPixels);
      if (glyph.atlasPage) {
        // Only the drawn position is rounded, not filledWidth, so rounding errors don't add up:
        // characters 10.4 pixels wide start at 0, 10, 21 and 31.
        float x =
            baselineStart.x +
            (std::round(filledWidth / pointsPerPixel) + glyph.upperLeftFromPen.x) * pointsPerPixel;
        float upperY = baselineStart.y + glyph.upperLeftFromPen.y * pointsPerPixel,
              lowerY = upperY - glyph.region.height * pointsPerPixel;
        // The gradient spans the line, not the single glyph, so neighbouring characters match. The
        // clamp covers parts that reach beyond the line, such as outlines.
        auto colorAt = [&](float y) {
          return mixed(bottomColor, topColor, std::clamp((y - bottomLeft.y) / height, 0.f, 1.f));
        };
        canvas.drawQuad(glyph.atlasPage.get(), glyph.region,
                        {x, lowerY, glyph.region.width * pointsPerPixel, upperY - lowerY},
                        colorAt(upperY), colorAt(lowerY));
      }
      // Also for a glyph without an atlas page, which draws nothing but still takes up its width.
      filledWidth += characterWidth(character);
    }
  }
}

Ref<Node> Label::copySelf() const { return make<Label>(*this); }

// --- Characters from pictures ---

BitmapLabel::BitmapLabel(std::string_view fontFile, std::string_view text)
    : bitmapFont_(fonts().bitmapFont(fontFile)) {
  initialize(fontFile, artManifest().pictureSize(fontFile).height, text);
}

BitmapLabel::BitmapLabel(std::string_view picture, Size cellSize, char firstCharacter,
                         std::string_view text)
    : bitmapFont_(BitmapFont::cutFromPicture(picture, cellSize, firstCharacter)) {
  initialize(picture, cellSize.height, text);
}

void BitmapLabel::initialize(std::string_view fileName, float characterHeight,
                             std::string_view text) {
  // The inverse of Label::lineHeight(), so that the default font gets lines as high as the missing
  // characters. Without a known height, 36 is used.
  setFontSize((characterHeight > 0 ? characterHeight : 36) / Font::kRelativeLineHeight);
  if (!bitmapFont_) {
    bool isSilver = lower(fileName).find("silver") != std::string::npos;
    setTextColor(isSilver ? Color{250, 252, 255} : Color{255, 246, 196});
    textBottomColor_ = isSilver ? Color{156, 172, 190} : Color{250, 176, 40};
    setOutline(isSilver ? Color{52, 66, 84} : Color{110, 52, 8}, getFontSize() / 14);
    // Both widths grow with the font: at size 28 the outline is 2 and the extra stroke 1.
    extraStrokeWidth_ = getFontSize() / 28;
  }
  // Comes last because extraStrokeWidth_ is part of each character's width, and setting it doesn't
  // arrange the text.
  setText(text);
}

float BitmapLabel::characterWidth(char32_t character) const {
  if (!bitmapFont_) return Label::characterWidth(character);
  auto found = bitmapFont_->characters.find(character);
  // Characters that the font lacks take no space, in line with draw(), which skips them. The
  // widths aren't scaled, so the font size has no effect on a bitmap font.
  return found == bitmapFont_->characters.end() ? 0 : found->second.advanceWidth;
}

float BitmapLabel::lineHeight() const {
  return bitmapFont_ ? bitmapFont_->lineHeight : Label::lineHeight();
}

void BitmapLabel::draw(Canvas& canvas) {
  // Outline, shadow and gradient exist only in Label's drawing; the pictures below are just tinted
  // with the text colour.
  if (!bitmapFont_) return Label::draw(canvas);
  for (size_t i = 0; i < lines_.size(); ++i) {
    auto pen = linePosition(i);
    for (auto character : lines_[i].text) {
      auto found = bitmapFont_->characters.find(character);
      if (found == bitmapFont_->characters.end()) continue;
      auto& [page, region, offset, advance] = found->second;
      // The offset counts down from the top of the line. With a line height of 40, an offset of 5
      // and a region 30 high, the box starts 5 above the line's lower edge.
      Rect box{pen.x + offset.x, pen.y + lineHeight() - offset.y - region.height, region.width,
               region.height};
      canvas.drawQuad(page->texture.get(), region, box, getTextColor(), getTextColor());
      pen.x += advance;
    }
  }
}

Ref<Node> BitmapLabel::copySelf() const { return make<BitmapLabel>(*this); }
