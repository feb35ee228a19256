#include "engine/ui/RichText.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/draw/Font.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Wrap.h"

namespace {

// These stand for the text before and after a run. Lines are wrapped for one run at a time. With
// these characters, the line breaks also consider its neighbours.
constexpr char32_t kBefore = 0xe000, kAfter = 0xe001;

struct Line {
  std::vector<Ref<Node>> parts;
  float width = 0, height = 0;

  void add(Ref<Node> part, Node& parent) {
    auto size = part->getBoundingBox().size();
    width += size.width;
    height = std::max(height, size.height);
    parent.addChild(part);
    parts.push_back(std::move(part));
  }
};

}  // namespace

RichText::RichText(float width) : width_(width) { setAnchorPoint({0.5f, 0.5f}); }

void RichText::setWidth(float width) {
  width_ = width;
  arrange();
}

void RichText::setAlign(Align align) {
  align_ = align;
  arrange();
}

void RichText::addText(std::string_view text, const Style& style) {
  runs_.push_back({decodeUtf8(text), style, nullptr});
  arrange();
}

void RichText::addPicture(std::string_view picture, Size size) {
  auto sprite = make<Sprite>(picture, size);
  if (!size.empty()) sprite->setContentSize(size);
  addNode(sprite);
}

void RichText::addNode(Ref<Node> node) {
  runs_.push_back({{}, {}, std::move(node)});
  arrange();
}

void RichText::clear() {
  runs_.clear();
  arrange();
}

std::string RichText::describeSelf() const {
  std::string text;
  for (auto& run : runs_) text += encodeUtf8(run.text);
  return text;
}

void RichText::fill(const std::function<void()>& add) {
  const bool outer = std::exchange(filling_, true);
  add();
  filling_ = outer;
  arrange();
}

void RichText::arrange() {
  if (filling_) return;
  for (auto old = getChildren(); auto& child : old) removeChild(*child, false);

  std::vector<Line> lines(1);
  for (auto& run : runs_) {
    const float filled = lines.back().width;
    if (run.node) {
      const float width = run.node->getBoundingBox().width;
      if (width_ > 0 && filled > 0 && filled + width > width_) lines.emplace_back();
      lines.back().add(run.node, *this);
      continue;
    }
    auto& font = fonts().get();
    auto advance = [&](char32_t character) {
      if (character == kBefore) return filled;
      return character == kAfter ? 0 : font.advance(character) * run.style.fontSize;
    };
    auto text = run.text + kAfter;
    if (filled > 0) text = kBefore + text;
    bool first = true;
    for (auto& line : wrapText(text, width_, advance)) {
      if (!std::exchange(first, false)) lines.emplace_back();
      std::erase_if(line.text, [](char32_t c) { return c == kBefore || c == kAfter; });
      auto& style = run.style;
      lines.back().height = std::max(lines.back().height, Font::kLineHeight * style.fontSize);
      if (line.text.empty()) continue;
      auto label = make<Label>(encodeUtf8(line.text), style.fontSize, style.color);
      label->setOutline(style.outline, style.outlineWidth);
      lines.back().add(label, *this);
    }
  }

  Size size{width_, 0};
  for (auto& line : lines) {
    size.height += line.height;
    if (width_ <= 0) size.width = std::max(size.width, line.width);
  }
  setContentSize(size);

  float top = size.height;
  for (auto& line : lines) {
    const float free = size.width - line.width;
    float x = align_ == Align::Left ? 0 : align_ == Align::Center ? free / 2 : free;
    for (auto& part : line.parts) {
      auto box = part->getBoundingBox();
      part->setPosition(part->getPosition() +
                        Vec2{x - box.x, top - line.height / 2 - box.center().y});
      x += box.width;
    }
    top -= line.height;
  }
}

Ref<Node> RichText::copySelf() const { return make<RichText>(*this); }

void RichText::onCloned(const Node& original) {
  for (auto& run : runs_) run.node = copyOfChild(run.node, original);
}
