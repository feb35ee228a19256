// A short text that can appear letter by letter, with tags for what differs from the rest:
//   [fontColor=ff3000 fontSize=30]Gold[/fontColor][image=coin.png][/image]
// "fontName" and "scale" (of a picture) go the same way; "callback=1" makes a piece answer to taps
// with the first of the callbacks. Text outside of tags is left out, unless there are none at all.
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
    float width = 0;  // 0: one line
    std::vector<std::function<void()>> callbacks;
  };
  LRichLabel(const std::string& text, Settings settings);

  void setLabelString(const std::string& text);
  void playFadeInAnim(double piecesPerSecond = 15);
  void playEnded();  // shows all of it at once
  bool isRunningAnim() const { return running_; }

 private:
  void addPiece(Ref<Node> piece, const Value& tag);

  const Settings settings_;
  std::string text_;
  std::vector<Weak<Node>> pieces_;
  bool running_ = false;
};
