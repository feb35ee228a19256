/*
 * Shows a count as a row of digit strips that roll to their new positions. rollDigits() creates
 * the counter in the panel at the first call and finds it there by its name later, so the number
 * on display carries over from call to call. rollTo() sets a start and an end for each strip, and
 * roll() moves the strips between them on each update until the end is reached.
 */
#include "module/hall2/script/component/RollingDigits.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "engine/node/Actions.h"
#include "engine/node/Clip.h"
#include "engine/node/Label.h"

namespace {

constexpr std::string_view kNodeName = "digits";

// Each digit is a strip with 0 to 9 and another 0, cut off by a clip node. The digit 3.5 is halfway
// between 3 and 4.
class Digits : public Node {
 public:
  Digits(Size size, size_t digitCount) : digitHeight_(size.height) {
    const float width = size.width / float(digitCount);
    for (size_t i = 0; i < digitCount; ++i) {
      auto& clip = addChild(make<ClipNode>());
      clip.setContentSize({width, digitHeight_});
      clip.setPosition(width * float(i), 0);
      Node& strip = clip.addChild(make<Node>());
      for (int digit = 0; digit <= 10; ++digit) {
        auto& label = strip.addChild(make<Label>(std::to_string(digit % 10)));
        label.setFontSize(digitHeight_ * 0.7f);
        // Digit 3 is 2.5 heights below the origin. Moving the strip up by 3 heights puts it at
        // 0.5, the middle of the clip.
        label.setPosition(width / 2, digitHeight_ * (0.5f - float(digit)));
      }
      strips_.push_back({&strip});
    }
  }

  void rollTo(int64_t count) {
    if (count == count_) return;
    const bool isForward = count > count_;
    count_ = count;
    // Goes from the last strip to the first, as the remainder gives the ones first. Leading strips
    // get 0.
    for (size_t i = strips_.size(); i-- > 0; count /= 10) {
      Strip& strip = strips_[i];
      // Starts from what is visible now, so an interrupted roll continues without a jump. A strip
      // that ended at 10 starts at 0, which looks the same.
      strip.startDigit = std::fmod(strip.shownDigit, 10.0);
      strip.endDigit = double(count % 10);
      // From 19 to 20, the ones roll from 9 to 10, which is the second 0. Back from 20 to 19, they
      // roll from 10 to 9.
      if (isForward && strip.endDigit < strip.startDigit) strip.endDigit += 10;
      if (!isForward && strip.endDigit > strip.startDigit) strip.startDigit += 10;
    }
    progress_ = 0;
    scheduleUpdate([this](double seconds) { roll(seconds); });
  }
  std::string describeSelf() const override { return std::to_string(count_); }

 private:
  struct Strip {
    Node* node;
    double shownDigit = 0, startDigit = 0, endDigit = 0;
  };

  void roll(double seconds) {
    constexpr double kRollSeconds = 3;
    progress_ = std::min(1.0, progress_ + seconds / kRollSeconds);
    const double easedFraction = eased(Ease::Out, float(progress_));
    for (Strip& strip : strips_) {
      // Exactly the digit at the end.
      strip.shownDigit = std::lerp(strip.startDigit, strip.endDigit, easedFraction);
      strip.node->setPositionY(digitHeight_ * float(std::fmod(strip.shownDigit, 10.0)));
    }
    // The minimum above makes the progress exactly 1 at the end, so this comparison is reliable.
    if (progress_ == 1) unscheduleUpdate();
  }

  const float digitHeight_;
  std::vector<Strip> strips_;
  int64_t count_ = 0;
  double progress_ = 0;
};

}  // namespace

void rollDigits(Node& panel, size_t digitCount, int64_t count) {
  auto* counter = dynamic_cast<Digits*>(panel.findChild(kNodeName));
  // `digitCount` sets the number of strips only here. Later calls for the same panel should pass
  // the same number.
  if (!counter)
    counter = &panel.addChild(make<Digits>(panel.getContentSize(), digitCount), 0, kNodeName);
  const auto maxCount = int64_t(std::pow(10, digitCount)) - 1;
  counter->rollTo(std::clamp<int64_t>(count, 0, maxCount));
}
