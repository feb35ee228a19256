#include "engine/ui/RichText.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/draw/Font.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/Wrap.h"

namespace {

// These stand for the text before and after a run. Lines are wrapped for one run at a time. With
// these characters, the line breaks also consider its neighbours.
constexpr char32_t kTextBefore = 0xe000, kTextAfter = 0xe001;

struct Line {
  std::vector<Ref<Node>> nodes;
  float width = 0, height = 0;

  void add(Ref<Node> node, Node& parent) {
    auto size = node->getBoundingBox().size();
    width += size.width;
    height = std::max(height, size.height);
    parent.addChild(node);
    nodes.push_back(std::move(node));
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
  const bool wasFilling = std::exchange(isFilling_, true);
  add();
  isFilling_ = wasFilling;
  arrange();
}

void RichText::arrange() {
  if (isFilling_) return;
  for (auto oldChildren = getChildren(); auto& child : oldChildren) removeChild(*child, false);

  std::vector<Line> lines(1);
  for (auto& run : runs_) {
    const float usedWidth = lines.back().width;
    if (run.node) {
      const float width = run.node->getBoundingBox().width;
      if (width_ > 0 && usedWidth > 0 && usedWidth + width > width_) lines.emplace_back();
      lines.back().add(run.node, *this);
      continue;
    }
    auto& font = fonts().get();
    auto advance = [&](char32_t character) {
      if (character == kTextBefore) return usedWidth;
      return character == kTextAfter ? 0 : font.relativeAdvance(character) * run.style.fontSize;
    };
    auto text = run.text + kTextAfter;
    if (usedWidth > 0) text = kTextBefore + text;
    bool isFirst = true;
    for (auto& line : wrapText(text, width_, advance)) {
      if (!std::exchange(isFirst, false)) lines.emplace_back();
      std::erase_if(line.text, [](char32_t c) { return c == kTextBefore || c == kTextAfter; });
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
    const float freeWidth = size.width - line.width;
    float x = align_ == Align::Left ? 0 : align_ == Align::Center ? freeWidth / 2 : freeWidth;
    for (auto& node : line.nodes) {
      auto box = node->getBoundingBox();
      node->setPosition(node->getPosition() +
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
