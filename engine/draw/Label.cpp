/*
 * Breaks a text into lines, measures them and draws each character as a textured quad. Setters
 * that change the measurements run arrange(), which fills lines_ and sets the node's size;
 * colours, outline, shadow and alignment are read later. Measuring goes through the virtual
 * advance() and lineHeight(), so BitmapLabel can put in the values of its bitmap font and reuse
 * line breaking and placement. Without a bitmap font it draws as a plain Label.
 */
#include "engine/draw/Label.h"

#include <cmath>

#include "engine/core/Text.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Font.h"

namespace {

constexpr int kMaxCharacterPixels = 256;  // larger ones are scaled up

}  // namespace

Label::Label(std::string_view text, float fontSize, Color color)
    : lowerColor_(color),
      text_(text),
      font_(&fonts().get()),
      fontSize_(fontSize),
      textColor_(color) {
  // While this constructor runs, arrange() reaches Label's own advance() and lineHeight(), even in
  // a BitmapLabel, which therefore has to arrange again.
  setAnchorPoint({0.5f, 0.5f});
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

// Sets both ends of the gradient, so a different lowerColor_ has to be set after this call.
void Label::setTextColor(Color color) { textColor_ = lowerColor_ = color; }

void Label::setOutline(Color color, float width) {
  outlineColor_ = color;
  outlineWidth_ = width;
}

void Label::setShadow(Color color, Vec2 offset) {
  shadowColor_ = color;
  shadowOffset_ = offset;
}

void Label::setBox(Size box) {
  box_ = box;
  arrange();
}

void Label::setAlign(Align align, VerticalAlign vertical) {
  align_ = align;
  vertical_ = vertical;
}

void Label::setEllipsis(bool isOn, size_t maxLines) {
  hasEllipsis_ = isOn;
  maxLines_ = maxLines;
  arrange();
}

void Label::setLineSpacing(float points) {
  lineSpacing_ = points;
  arrange();
}

// --- Lines ---

float Label::advance(char32_t character) const {
  return font_->relativeAdvance(character) * fontSize_ + boldness_;
}

float Label::lineHeight() const { return Font::kLineHeight * fontSize_; }

void Label::arrange() {
  lines_ = wrapText(decodeUtf8(text_), box_.width, [this](char32_t c) { return advance(c); });
  float lineStep = lineHeight() + lineSpacing_;
  // The last line has no spacing after it, so the spacing is added to the box before dividing.
  // With lines of 24, a spacing of 6 and a box of 60, 66 / 30 gives 2 lines. A box lower than one
  // line still holds one.
  if (hasEllipsis_ && box_.width > 0 && lineStep > 0)
    shorten(std::min(maxLines_, size_t(std::max(1.f, (box_.height + lineSpacing_) / lineStep))));
  float maxWidth = 0;
  for (auto& line : lines_) maxWidth = std::max(maxWidth, line.width);
  // Calls Node's version, because Label's own setContentSize() is setBox(), which would run
  // arrange() again without end.
  Node::setContentSize(
      {box_.width > 0 ? box_.width : maxWidth,
       box_.height > 0 ? box_.height : lineStep * float(lines_.size()) - lineSpacing_});
}

void Label::shorten(size_t maxLines) {
  if (lines_.size() <= maxLines) return;
  lines_.resize(maxLines);
  auto& lastLine = lines_.back();
  const float dotsWidth = advance(U'…');
  // With a box of 100, a line of 95, dots of 10 and characters of 8, one character goes: 87 + 10
  // fits. If the dots alone are too wide, they still remain.
  while (!lastLine.text.empty() && lastLine.width + dotsWidth > box_.width) {
    lastLine.width -= advance(lastLine.text.back());
    lastLine.text.pop_back();
  }
  lastLine.text += U'…';
  lastLine.width += dotsWidth;
}

Vec2 Label::lineStart(size_t line) const {
  auto [width, height] = getContentSize();
  // Height that the lines leave unused, negative if they are higher than the box.
  float lineStep = lineHeight() + lineSpacing_,
        freeHeight = height - (lineStep * float(lines_.size()) - lineSpacing_);
  float alignX = align_ == Align::Left ? 0 : align_ == Align::Center ? 0.5f : 1;
  float alignY = vertical_ == VerticalAlign::Top      ? 0
                 : vertical_ == VerticalAlign::Center ? 0.5f
                                                      : 1;
  // y goes up, so lines are counted down from the top. With a height of 100 and two centred lines
  // of 24 with a spacing of 6, 46 are free and the lines start at 53 and 23.
  return {(width - lines_[line].width) * alignX,
          height - freeHeight * alignY - lineStep * float(line) - lineHeight()};
}

Vec2 Label::positionOf(size_t character) const {
  // The last line that starts at or before the character. Positions count decoded characters, not
  // bytes.
  size_t line = lines_.size() - 1;
  while (line > 0 && lines_[line].start > character) --line;
  Vec2 position = lineStart(line);
  // Measures the full text rather than lines_, whose last line may have been shortened.
  const size_t start = lines_[line].start;
  for (const char32_t previous : decodeUtf8(text_).substr(start, character - start))
    position.x += advance(previous);
  return position;
}

// --- Drawing ---

void Label::draw(Canvas& canvas) {
  float displayedPixels = canvas.pixelsPerPoint() * fontSize_;
  if (!(displayedPixels > 0)) return;  // scaled to nothing
  // Stable means the same size as in the last draw that wasn't a redraw. A redraw skips the
  // exchange and so leaves the remembered size alone.
  const bool isSizeStable = !canvas.isRedrawing() &&
                            displayedPixels == std::exchange(displayedFontPixels_, displayedPixels);
  // Characters rasterized at 40 pixels are only scaled while the size changes between 24 and 60.
  // Beyond that, or once the size is stable, they are rasterized anew. The lower limit of 1 keeps
  // drawPass() from dividing by zero.
  if (isSizeStable || rasterizedFontPixels_ == 0 ||
      displayedPixels > rasterizedFontPixels_ * 1.5f ||
      displayedPixels < rasterizedFontPixels_ * 0.6f)
    rasterizedFontPixels_ = std::clamp(int(std::lround(displayedPixels)), 1, kMaxCharacterPixels);

  // From back to front: shadow, outline, text. The shadow is as wide as the outlined text, so it
  // matches its silhouette.
  if (shadowColor_.a > 0)
    drawPass(canvas, shadowOffset_, shadowColor_, shadowColor_, outlineWidth_ + boldness_);
  if (outlineWidth_ > 0)
    drawPass(canvas, {}, outlineColor_, outlineColor_, outlineWidth_ + boldness_);
  drawPass(canvas, {}, textColor_, lowerColor_, boldness_);
}

void Label::drawPass(Canvas& canvas, Vec2 offset, Color top, Color bottom, float outlineWidth) {
  const float pixelSize =
      fontSize_ / float(rasterizedFontPixels_);  // the size of a rasterized pixel
  // With font size 24 rasterized at 48 pixels, a pixel is 0.5 points, and an outline of 2 points
  // gives 4 pixels or 16 quarters.
  const int outlineQuarterPixels = int(std::lround(outlineWidth / pixelSize * 4));
  const float height = lineHeight();
  for (size_t i = 0; i < lines_.size(); ++i) {
    auto bottomLeft = lineStart(i) + offset;
    auto baseline = canvas.onWholePixel({bottomLeft.x, bottomLeft.y + Font::kBaseline * fontSize_});
    float pen = 0;
    for (auto character : lines_[i].text) {
      auto& glyph = font_->glyph(character, rasterizedFontPixels_, outlineQuarterPixels);
      // Characters without a picture, such as spaces, still move the pen below.
      if (glyph.page) {
        // Characters sit at whole rasterized pixels from the baseline's start. The pen itself
        // stays unrounded, so the rounding errors don't add up along the line.
        float x = baseline.x + (std::round(pen / pixelSize) + glyph.offset.x) * pixelSize;
        float upperY = baseline.y + glyph.offset.y * pixelSize,
              lowerY = upperY - glyph.region.height * pixelSize;
        // The gradient runs over the height of the line, not of each character, so that neighbours
        // match. Parts that project beyond the line are clamped.
        auto shade = [&](float y) {
          return mixed(bottom, top, std::clamp((y - bottomLeft.y) / height, 0.f, 1.f));
        };
        canvas.drawQuad(glyph.page.get(), glyph.region,
                        {x, lowerY, glyph.region.width * pixelSize, upperY - lowerY}, shade(upperY),
                        shade(lowerY));
      }
      pen += advance(character);
    }
  }
}

Ref<Node> Label::copySelf() const { return make<Label>(*this); }

// --- Characters from pictures ---

BitmapLabel::BitmapLabel(std::string_view fontFile, std::string_view text)
    : bitmapFont_(fonts().bitmap(fontFile)) {
  initialize(fontFile, artManifest().size(fontFile).height, text);
}

BitmapLabel::BitmapLabel(std::string_view picture, Size cell, char firstCharacter,
                         std::string_view text)
    : bitmapFont_(BitmapFont::cut(picture, cell, firstCharacter)) {
  initialize(picture, cell.height, text);
}

void BitmapLabel::initialize(std::string_view artName, float height, std::string_view text) {
  // The font size is chosen so that a line of the substitute font is as high as the picture's
  // characters. With a bitmap font it has no influence on measuring or drawing.
  setFontSize((height > 0 ? height : 36) / Font::kLineHeight);
  if (!bitmapFont_) {
    bool isSilver = lower(artName).find("silver") != std::string::npos;
    setTextColor(isSilver ? Color{250, 252, 255} : Color{255, 246, 196});
    // Has to follow setTextColor(), which overwrites lowerColor_.
    lowerColor_ = isSilver ? Color{156, 172, 190} : Color{250, 176, 40};
    setOutline(isSilver ? Color{52, 66, 84} : Color{110, 52, 8}, getFontSize() / 14);
    boldness_ = getFontSize() / 28;
  }
  // Comes last, so that the lines are measured with the final boldness_.
  setText(text);
}

float BitmapLabel::advance(char32_t character) const {
  if (!bitmapFont_) return Label::advance(character);
  auto found = bitmapFont_->characters.find(character);
  // A character missing from the bitmap font takes no room, and draw() skips it accordingly.
  return found == bitmapFont_->characters.end() ? 0 : found->second.advance;
}

float BitmapLabel::lineHeight() const {
  return bitmapFont_ ? bitmapFont_->lineHeight : Label::lineHeight();
}

void BitmapLabel::draw(Canvas& canvas) {
  if (!bitmapFont_) return Label::draw(canvas);
  for (size_t i = 0; i < lines_.size(); ++i) {
    auto pen = lineStart(i);
    for (auto character : lines_[i].text) {
      auto found = bitmapFont_->characters.find(character);
      if (found == bitmapFont_->characters.end()) continue;
      auto& [page, region, offset, advance] = found->second;
      // The offset counts down from the top of the line. With a line height of 40, an offset of 5
      // and a region 30 high, the box begins 5 above the line's bottom.
      Rect box{pen.x + offset.x, pen.y + lineHeight() - offset.y - region.height, region.width,
               region.height};
      canvas.drawQuad(page->texture.get(), region, box, getTextColor(), getTextColor());
      pen.x += advance;
    }
  }
}

Ref<Node> BitmapLabel::copySelf() const { return make<BitmapLabel>(*this); }
