#include "engine/draw/Label.h"

#include <cmath>

#include "engine/core/Text.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Font.h"

namespace {

constexpr int kLargestCharacter = 256;  // in pixels; larger ones are scaled up

}  // namespace

Label::Label(std::string_view text, float fontSize, Color color)
    : lowerColor_(color),
      text_(text),
      font_(&fonts().get()),
      fontSize_(fontSize),
      textColor_(color) {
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

void Label::setEllipsis(bool on, size_t mostLines) {
  ellipsis_ = on;
  mostLines_ = mostLines;
  arrange();
}

void Label::setLineSpacing(float points) {
  spacing_ = points;
  arrange();
}

// --- Lines ---

float Label::advance(char32_t character) const {
  return font_->advance(character) * fontSize_ + boldness_;
}

float Label::lineHeight() const { return Font::kLineHeight * fontSize_; }

void Label::arrange() {
  lines_ = wrapText(decodeUtf8(text_), box_.width, [this](char32_t c) { return advance(c); });
  float step = lineHeight() + spacing_;
  if (ellipsis_ && box_.width > 0 && step > 0)
    shorten(std::min(mostLines_, size_t(std::max(1.f, (box_.height + spacing_) / step))));
  float widest = 0;
  for (auto& line : lines_) widest = std::max(widest, line.width);
  Node::setContentSize({box_.width > 0 ? box_.width : widest,
                        box_.height > 0 ? box_.height : step * float(lines_.size()) - spacing_});
}

void Label::shorten(size_t fitting) {
  if (lines_.size() <= fitting) return;
  lines_.resize(fitting);
  auto& last = lines_.back();
  const float dots = advance(U'…');
  while (!last.text.empty() && last.width + dots > box_.width) {
    last.width -= advance(last.text.back());
    last.text.pop_back();
  }
  last.text += U'…';
  last.width += dots;
}

Vec2 Label::lineStart(size_t line) const {
  auto [width, height] = getContentSize();
  float step = lineHeight() + spacing_, free = height - (step * float(lines_.size()) - spacing_);
  float sideways = align_ == Align::Left ? 0 : align_ == Align::Center ? 0.5f : 1;
  float down = vertical_ == VerticalAlign::Top ? 0 : vertical_ == VerticalAlign::Center ? 0.5f : 1;
  return {(width - lines_[line].width) * sideways,
          height - free * down - step * float(line) - lineHeight()};
}

Vec2 Label::placeOf(size_t character) const {
  size_t line = lines_.size() - 1;
  while (line > 0 && lines_[line].start > character) --line;
  Vec2 place = lineStart(line);
  const size_t start = lines_[line].start;
  for (const char32_t before : decodeUtf8(text_).substr(start, character - start))
    place.x += advance(before);
  return place;
}

// --- Drawing ---

void Label::draw(Canvas& canvas) {
  float seen = canvas.pixelsPerPoint() * fontSize_;
  if (!(seen > 0)) return;  // scaled to nothing
  const bool resting = !canvas.isRedrawing() && seen == std::exchange(seenPixels_, seen);
  if (resting || paintedPixels_ == 0 || seen > paintedPixels_ * 1.5f ||
      seen < paintedPixels_ * 0.6f)
    paintedPixels_ = std::clamp(int(std::lround(seen)), 1, kLargestCharacter);

  if (shadowColor_.a > 0)
    drawPass(canvas, shadowOffset_, shadowColor_, shadowColor_, outlineWidth_ + boldness_);
  if (outlineWidth_ > 0)
    drawPass(canvas, {}, outlineColor_, outlineColor_, outlineWidth_ + boldness_);
  drawPass(canvas, {}, textColor_, lowerColor_, boldness_);
}

void Label::drawPass(Canvas& canvas, Vec2 offset, Color top, Color bottom, float outline) {
  const float point = fontSize_ / float(paintedPixels_);  // the size of a rasterized pixel
  const int outlineQuarters = int(std::lround(outline / point * 4));
  const float height = lineHeight();
  for (size_t i = 0; i < lines_.size(); ++i) {
    auto foot = lineStart(i) + offset;
    auto start = canvas.onWholePixel({foot.x, foot.y + Font::kBaseline * fontSize_});
    float pen = 0;
    for (auto character : lines_[i].text) {
      auto& glyph = font_->glyph(character, paintedPixels_, outlineQuarters);
      if (glyph.page) {
        float x = start.x + (std::round(pen / point) + glyph.place.x) * point;
        float upper = start.y + glyph.place.y * point, lower = upper - glyph.region.height * point;
        auto shade = [&](float y) {
          return mixed(bottom, top, std::clamp((y - foot.y) / height, 0.f, 1.f));
        };
        canvas.quad(glyph.page.get(), glyph.region,
                    {x, lower, glyph.region.width * point, upper - lower}, shade(upper),
                    shade(lower));
      }
      pen += advance(character);
    }
  }
}

Ref<Node> Label::copySelf() const { return make<Label>(*this); }

// --- Characters from pictures ---

BitmapLabel::BitmapLabel(std::string_view fontFile, std::string_view text)
    : characters_(fonts().bitmap(fontFile)) {
  begin(fontFile, artManifest().size(fontFile).height, text);
}

BitmapLabel::BitmapLabel(std::string_view picture, Size cell, char first, std::string_view text)
    : characters_(BitmapFont::cut(picture, cell, first)) {
  begin(picture, cell.height, text);
}

void BitmapLabel::begin(std::string_view name, float height, std::string_view text) {
  setFontSize((height > 0 ? height : 36) / Font::kLineHeight);
  if (!characters_) {
    bool silver = lower(name).find("silver") != std::string::npos;
    setTextColor(silver ? Color{250, 252, 255} : Color{255, 246, 196});
    lowerColor_ = silver ? Color{156, 172, 190} : Color{250, 176, 40};
    setOutline(silver ? Color{52, 66, 84} : Color{110, 52, 8}, getFontSize() / 14);
    boldness_ = getFontSize() / 28;
  }
  setText(text);
}

float BitmapLabel::advance(char32_t character) const {
  if (!characters_) return Label::advance(character);
  auto found = characters_->characters.find(character);
  return found == characters_->characters.end() ? 0 : found->second.advance;
}

float BitmapLabel::lineHeight() const {
  return characters_ ? characters_->lineHeight : Label::lineHeight();
}

void BitmapLabel::draw(Canvas& canvas) {
  if (!characters_) return Label::draw(canvas);
  for (size_t i = 0; i < lines_.size(); ++i) {
    auto pen = lineStart(i);
    for (auto character : lines_[i].text) {
      auto found = characters_->characters.find(character);
      if (found == characters_->characters.end()) continue;
      auto& [page, region, offset, advance] = found->second;
      Rect box{pen.x + offset.x, pen.y + lineHeight() - offset.y - region.height, region.width,
               region.height};
      canvas.quad(page->texture.get(), region, box, getTextColor(), getTextColor());
      pen.x += advance;
    }
  }
}

Ref<Node> BitmapLabel::copySelf() const { return make<BitmapLabel>(*this); }
