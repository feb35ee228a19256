#include "module/game/others/LRichLabel.h"

#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Control.h"

namespace {

constexpr int kRevealTag = 7304;

// Returns a record for each tag, with its attributes and the text between its ends as "text".
std::vector<Value> segments(const std::string& text) {
  std::vector<Value> found;
  size_t position = 0;
  while ((position = text.find('[', position)) != text.npos) {
    const size_t tagEnd = text.find(']', position);
    if (tagEnd == text.npos) break;
    const std::string tag = text.substr(position + 1, tagEnd - position - 1);
    const std::string closingTag = "[/" + tag.substr(0, tag.find('=')) + "]";
    const size_t closingStart = text.find(closingTag, tagEnd);
    position = tagEnd + 1;
    if (tag.find('=') == tag.npos || closingStart == text.npos) continue;
    Value segment{{"text", text.substr(position, closingStart - position)}};
    for (const std::string& attribute : split(tag, " "))
      if (const size_t separator = attribute.find('='); separator != attribute.npos)
        segment.set(fieldName(attribute.substr(0, separator)), attribute.substr(separator + 1));
    found.push_back(segment);
    position = closingStart + closingTag.size();
  }
  if (found.empty()) found.push_back({{"text", text}});
  return found;
}

}  // namespace

LRichLabel::LRichLabel(const std::string& text, Settings settings)
    : RichText(settings.width), settings_(std::move(settings)) {
  setLabelString(text);
}

void LRichLabel::setLabelString(const std::string& text) {
  if (text == text_) return;
  text_ = text;
  clear();
  pieces_.clear();
  isRevealing_ = false;
  stopActionByTag(kRevealTag);
  for (const Value& tag : segments(text)) {
    if (tag.has("image")) {
      auto picture = make<Sprite>(tag["image"].toText());
      picture->setScale(float(tag["scale"].toDouble(1)));
      addPiece(picture, tag);
    }
    const Color color = tag.has("fontColor") ? Color::parse(tag["fontColor"].toText().c_str())
                                             : settings_.fontColor;
    for (const char32_t letter : decodeUtf8(tag["text"].toText())) {
      auto label = make<Label>(encodeUtf8({&letter, 1}),
                               float(tag["fontSize"].toDouble(settings_.fontSize)), color);
      label->setFont(tag["fontName"].toText(settings_.fontName));
      addPiece(label, tag);
    }
  }
}

void LRichLabel::addPiece(Ref<Node> piece, const Value& tag) {
  const auto callback = size_t(tag["callback"].toInt() - 1);
  if (callback < settings_.callbacks.size()) onTap(*piece, settings_.callbacks[callback]);
  pieces_.push_back(piece);
  addNode(std::move(piece));
}

void LRichLabel::playFadeInAnim(double piecesPerSecond) {
  playEnded();
  isRevealing_ = !pieces_.empty();
  for (size_t i = 0; i < pieces_.size(); ++i) {
    pieces_[i]->setOpacity(0);
    pieces_[i]->runAction(sequence(wait(double(i) / piecesPerSecond), fadeIn(0.2)), kRevealTag);
  }
  runAction(sequence(wait(double(pieces_.size()) / piecesPerSecond),
                     call([this] { isRevealing_ = false; })),
            kRevealTag);
}

void LRichLabel::playEnded() {
  isRevealing_ = false;
  stopActionByTag(kRevealTag);
  for (const auto& piece : pieces_) {
    piece->stopActionByTag(kRevealTag);
    piece->setOpacity(255);
  }
}
