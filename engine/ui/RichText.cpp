/*
 * Keeps a list of text and node pieces and builds its children from it. Each change of the list,
 * the width or the alignment ends in arrange(), which wraps the pieces into lines, makes labels
 * for the text and then places everything from the top line down. The labels are made anew each
 * time, while the added nodes stay with their pieces.
 */
#include "engine/ui/RichText.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/draw/Font.h"
#include "engine/draw/Wrap.h"
#include "engine/node/Sprite.h"

namespace {

// These stand for the text before and after a piece. Lines are wrapped for one piece at a time.
// With these characters, the line breaks also consider its neighbours.
constexpr char32_t kPreviousTextMarker = 0xe000, kNextTextMarker = 0xe001;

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

RichText::RichText(float width) : wrapWidth_(width) { setAnchorPoint({0.5f, 0.5f}); }

void RichText::setWidth(float width) {
  wrapWidth_ = width;
  arrange();
}

void RichText::setAlign(Align align) {
  align_ = align;
  arrange();
}

void RichText::addText(std::string_view text, const Style& style) {
  pieces_.push_back({decodeUtf8(text), style, nullptr});
  arrange();
}

void RichText::addPicture(std::string_view picture, Size size) {
  auto sprite = make<Sprite>(picture, size);
  if (!size.empty()) sprite->setContentSize(size);
  addNode(sprite);
}

void RichText::addNode(Ref<Node> node) {
  pieces_.push_back({{}, {}, std::move(node)});
  arrange();
}

void RichText::clear() {
  pieces_.clear();
  arrange();
}

std::string RichText::describeSelf() const {
  std::string text;
  for (auto& piece : pieces_) text += encodeUtf8(piece.text);
  return text;
}

// Calls may be nested: an inner one restores true, so its arrange() returns at once and only the
// outermost one does the work.
void RichText::addInOneStep(const std::function<void()>& addContent) {
  const bool wasAddingContent = std::exchange(isAddingContent_, true);
  addContent();
  isAddingContent_ = wasAddingContent;
  arrange();
}

void RichText::arrange() {
  if (isAddingContent_) return;
  // Goes through a copy of the list, as removeChild() changes the list itself. The pieces still
  // hold the added nodes.
  for (auto oldChildren = getChildren(); auto& child : oldChildren) removeChild(*child, false);

  std::vector<Line> lines(1);
  for (auto& piece : pieces_) {
    const float usedWidth = lines.back().width;
    if (piece.node) {
      const float nodeWidth = piece.node->getBoundingBox().width;
      // With a width of 200, a node of 60 after 150 used points starts a new line. At the start of
      // a line even a node that is too wide stays, as a new line wouldn't help.
      if (wrapWidth_ > 0 && usedWidth > 0 && usedWidth + nodeWidth > wrapWidth_)
        lines.emplace_back();
      lines.back().add(piece.node, *this);
      continue;
    }
    auto& font = fonts().get();
    auto widthOf = [&](char32_t character) {
      if (character == kPreviousTextMarker) return usedWidth;
      return character == kNextTextMarker ? 0
                                          : font.relativeWidth(character) * piece.style.fontSize;
    };
    auto text = piece.text + kNextTextMarker;
    // The marker is as wide as what the line already holds, so the first wrapped line gets only
    // the space that is left: 50 points if 150 of 200 are used.
    if (usedWidth > 0) text = kPreviousTextMarker + text;
    bool isFirstLine = true;
    for (auto& wrappedLine : wrapText(text, wrapWidth_, widthOf)) {
      if (!std::exchange(isFirstLine, false)) lines.emplace_back();
      std::erase_if(wrappedLine.text,
                    [](char32_t c) { return c == kPreviousTextMarker || c == kNextTextMarker; });
      auto& style = piece.style;
      // Done before empty text is skipped, so that a blank line has a height too.
      lines.back().height =
          std::max(lines.back().height, Font::kRelativeLineHeight * style.fontSize);
      if (wrappedLine.text.empty()) continue;
      auto label = make<Label>(encodeUtf8(wrappedLine.text), style.fontSize, style.color);
      label->setOutline(style.outlineColor, style.outlineWidth);
      lines.back().add(label, *this);
    }
  }

  Size size{wrapWidth_, 0};
  for (auto& line : lines) {
    size.height += line.height;
    if (wrapWidth_ <= 0) size.width = std::max(size.width, line.width);
  }
  setContentSize(size);

  float lineTop = size.height;
  for (auto& line : lines) {
    const float freeWidth = size.width - line.width;
    float x = align_ == Align::Left ? 0 : align_ == Align::Center ? freeWidth / 2 : freeWidth;
    for (auto& node : line.nodes) {
      auto box = node->getBoundingBox();
      // Moves the node by the distance between its box and its place, which works for any anchor
      // point.
      node->setPosition(node->getPosition() +
                        Vec2{x - box.x, lineTop - line.height / 2 - box.center().y});
      x += box.width;
    }
    lineTop -= line.height;
  }
}

Ref<Node> RichText::copySelf() const { return make<RichText>(*this); }

void RichText::onCloned(const Node& original) {
  // The copied pieces still refer to the original's nodes.
  for (auto& piece : pieces_) piece.node = copyOfChild(piece.node, original);
}
