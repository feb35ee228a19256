// A text with colours, fonts and pictures. It can appear letter by letter. Tags define the format:
//   [fontColor=ff3000 fontSize=30]Gold[/fontColor][image=coin.png][/image]
// There are also "fontName", "scale" (of a picture), and "callback=1", which calls the first of the
// callbacks when the player taps the part. If the text contains tags, text outside of them is
// ignored.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Value.h"
#include "engine/ui/RichText.h"

class LRichLabel : public RichText {
 public:
  struct Settings {
    std::string fontName;
    float fontSize = 24;
    Color fontColor;
    float width = 0;  // 0 for a single line
    std::vector<std::function<void()>> callbacks;
  };
  LRichLabel(const std::string& text, Settings settings);

  void setLabelString(const std::string& text);
  void playFadeInAnim(double piecesPerSecond = 15);
  void playEnded();  // ends the animation and shows the whole text
  bool isRunningAnim() const { return isRevealing_; }

 private:
  void addPiece(Ref<Node> piece, const Value& segment);

  const Settings settings_;
  std::string text_;
  std::vector<Weak<Node>> pieces_;
  bool isRevealing_ = false;
};
