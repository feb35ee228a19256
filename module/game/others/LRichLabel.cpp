/*
 * Splits a tagged text into segments and builds one node for each picture and letter, so that each
 * can be tapped and faded in alone. addPiece() adds the node to the rich text and keeps a weak
 * reference in pieces_, in order of appearance. playFadeInAnim() and playEnded() work on pieces_
 * and find the running actions by their common tag.
 */
#include "module/game/others/LRichLabel.h"

#include "engine/core/Text.h"
#include "engine/node/Actions.h"
#include "engine/node/Sprite.h"
#include "engine/ui/Control.h"

namespace {

constexpr int kRevealActionTag = 7304;

// Returns a record for each tag, with its attributes and the text between its ends as "text".
std::vector<Value> segments(const std::string& text) {
  std::vector<Value> foundSegments;
  size_t textIndex = 0;
  while ((textIndex = text.find('[', textIndex)) != text.npos) {
    const size_t tagEnd = text.find(']', textIndex);
    if (tagEnd == text.npos) break;
    const std::string tag = text.substr(textIndex + 1, tagEnd - textIndex - 1);
    // The closing tag has the name of the first attribute: "[fontColor=ff3000 fontSize=30]" ends
    // at "[/fontColor]".
    const std::string closingTag = "[/" + tag.substr(0, tag.find('=')) + "]";
    const size_t closingTagIndex = text.find(closingTag, tagEnd);
    // Moving on before the check lets the search continue behind a tag that is skipped, instead of
    // finding it again forever.
    textIndex = tagEnd + 1;
    if (tag.find('=') == tag.npos || closingTagIndex == text.npos) continue;
    Value segment{{"text", text.substr(textIndex, closingTagIndex - textIndex)}};
    for (const std::string& attribute : split(tag, " "))
      if (const size_t separator = attribute.find('='); separator != attribute.npos)
        segment.set(internedFieldName(attribute.substr(0, separator)),
                    attribute.substr(separator + 1));
    foundSegments.push_back(segment);
    // The search goes on behind the closing tag, so tags within a segment aren't parsed but stay
    // in its text.
    textIndex = closingTagIndex + closingTag.size();
  }
  if (foundSegments.empty()) foundSegments.push_back({{"text", text}});
  return foundSegments;
}

}  // namespace

// The base class is initialised before settings_, so the width is read before the settings are
// moved away.
LRichLabel::LRichLabel(const std::string& text, Settings settings)
    : RichText(settings.width), settings_(std::move(settings)) {
  setLabelString(text);
}

void LRichLabel::setLabelString(const std::string& text) {
  if (text == text_) return;
  text_ = text;
  clear();
  pieces_.clear();
  // Reset here because the action that would do it later is stopped in the next step.
  isRevealing_ = false;
  stopActionByTag(kRevealActionTag);
  for (const Value& segment : segments(text)) {
    if (segment.has("image")) {
      auto picture = make<Sprite>(segment["image"].toText());
      picture->setScale(float(segment["scale"].toDouble(1)));
      addPiece(picture, segment);
    }
    const Color color = segment.has("fontColor")
                            ? Color::parse(segment["fontColor"].toText().c_str())
                            : settings_.fontColor;
    // Works on whole characters, as a single byte of a Chinese one couldn't be shown.
    for (const char32_t letter : decodeUtf8(segment["text"].toText())) {
      auto label = make<Label>(encodeUtf8({&letter, 1}),
                               float(segment["fontSize"].toDouble(settings_.fontSize)), color);
      label->setFont(segment["fontName"].toText(settings_.fontName));
      addPiece(label, segment);
    }
  }
}

void LRichLabel::addPiece(Ref<Node> piece, const Value& segment) {
  // "callback=1" becomes index 0. A value of 0 becomes -1, which as size_t is huge and fails the
  // range check.
  const auto callbackIndex = size_t(segment["callback"].toInt() - 1);
  if (callbackIndex < settings_.callbacks.size()) onTap(*piece, settings_.callbacks[callbackIndex]);
  pieces_.push_back(piece);
  addNode(std::move(piece));
}

void LRichLabel::playFadeInAnim(double piecesPerSecond) {
  playEnded();  // ends an earlier animation
  isRevealing_ = !pieces_.empty();
  for (size_t i = 0; i < pieces_.size(); ++i) {
    pieces_[i]->setOpacity(0);
    // Piece 30 starts after 2 seconds at 15 pieces per second, which has to be above 0.
    pieces_[i]->runAction(sequence(wait(double(i) / piecesPerSecond), fadeIn(0.2)),
                          kRevealActionTag);
  }
  runAction(sequence(wait(double(pieces_.size()) / piecesPerSecond),
                     call([this] { isRevealing_ = false; })),
            kRevealActionTag);
}

void LRichLabel::playEnded() {
  isRevealing_ = false;
  stopActionByTag(kRevealActionTag);
  for (const auto& piece : pieces_) {
    piece->stopActionByTag(kRevealActionTag);
    piece->setOpacity(255);
  }
}
