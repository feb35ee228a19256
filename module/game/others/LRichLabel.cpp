#include "module/game/others/LRichLabel.h"

#include "engine/action/Actions.h"
#include "engine/core/Text.h"
#include "engine/draw/Sprite.h"
#include "engine/ui/Control.h"

namespace {

constexpr int kReveal = 7304;

// Returns a record for each tag, with its attributes and the text between its ends as "text".
std::vector<Value> segments(const std::string& text) {
  std::vector<Value> found;
  size_t at = 0;
  while ((at = text.find('[', at)) != text.npos) {
    const size_t end = text.find(']', at);
    if (end == text.npos) break;
    const std::string inside = text.substr(at + 1, end - at - 1);
    const std::string closing = "[/" + inside.substr(0, inside.find('=')) + "]";
    const size_t close = text.find(closing, end);
    at = end + 1;
    if (inside.find('=') == inside.npos || close == text.npos) continue;
    Value segment{{"text", text.substr(at, close - at)}};
    for (const std::string& setting : split(inside, " "))
      if (const size_t is = setting.find('='); is != setting.npos)
        segment.set(fieldName(setting.substr(0, is)), setting.substr(is + 1));
    found.push_back(segment);
    at = close + closing.size();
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
  running_ = false;
  stopActionByTag(kReveal);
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
  const auto call = size_t(tag["callback"].toInt() - 1);
  if (call < settings_.callbacks.size()) onTap(*piece, settings_.callbacks[call]);
  pieces_.push_back(piece);
  addNode(std::move(piece));
}

void LRichLabel::playFadeInAnim(double piecesPerSecond) {
  playEnded();
  running_ = !pieces_.empty();
  for (size_t i = 0; i < pieces_.size(); ++i) {
    pieces_[i]->setOpacity(0);
    pieces_[i]->runAction(sequence(wait(double(i) / piecesPerSecond), fadeIn(0.2)), kReveal);
  }
  runAction(
      sequence(wait(double(pieces_.size()) / piecesPerSecond), call([this] { running_ = false; })),
      kReveal);
}

void LRichLabel::playEnded() {
  running_ = false;
  stopActionByTag(kReveal);
  for (const auto& piece : pieces_) {
    piece->stopActionByTag(kReveal);
    piece->setOpacity(255);
  }
}
