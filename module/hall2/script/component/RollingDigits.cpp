#include "module/hall2/script/component/RollingDigits.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "engine/action/Actions.h"
#include "engine/draw/Clip.h"
#include "engine/draw/Label.h"

namespace {

constexpr std::string_view kNodeName = "digits";

// Each digit is a strip with 0 to 9 and another 0, cut off by its window. Positions are in digits.
class Digits : public Node {
 public:
  Digits(Size size, size_t digitCount) : height_(size.height) {
    const float width = size.width / float(digitCount);
    for (size_t i = 0; i < digitCount; ++i) {
      auto& window = addChild(make<ClipNode>());
      window.setContentSize({width, height_});
      window.setPosition(width * float(i), 0);
      Node& strip = window.addChild(make<Node>());
      for (int digit = 0; digit <= 10; ++digit) {
        auto& label = strip.addChild(make<Label>(std::to_string(digit % 10)));
        label.setFontSize(height_ * 0.7f);
        label.setPosition(width / 2, height_ * (0.5f - float(digit)));
      }
      wheels_.push_back({&strip});
    }
  }

  void rollTo(int64_t count) {
    if (count == count_) return;
    const bool isForward = count > count_;
    count_ = count;
    for (size_t i = wheels_.size(); i-- > 0; count /= 10) {
      Wheel& wheel = wheels_[i];
      wheel.from = std::fmod(wheel.position, 10.0);
      wheel.to = double(count % 10);
      if (isForward && wheel.to < wheel.from) wheel.to += 10;
      if (!isForward && wheel.to > wheel.from) wheel.from += 10;
    }
    progress_ = 0;
    scheduleUpdate([this](double seconds) { roll(seconds); });
  }
  std::string describeSelf() const override { return std::to_string(count_); }

 private:
  struct Wheel {
    Node* strip;
    double position = 0, from = 0, to = 0;
  };

  void roll(double seconds) {
    constexpr double kRollSeconds = 3;
    progress_ = std::min(1.0, progress_ + seconds / kRollSeconds);
    const double fraction = eased(Ease::Out, float(progress_));
    for (Wheel& wheel : wheels_) {
      wheel.position = std::lerp(wheel.from, wheel.to, fraction);  // exactly the digit at the end
      wheel.strip->setPositionY(height_ * float(std::fmod(wheel.position, 10.0)));
    }
    if (progress_ == 1) unscheduleUpdate();
  }

  const float height_;
  std::vector<Wheel> wheels_;
  int64_t count_ = 0;
  double progress_ = 0;
};

}  // namespace

void rollDigits(Node& panel, size_t digitCount, int64_t count) {
  auto* counter = dynamic_cast<Digits*>(panel.findChild(kNodeName));
  if (!counter)
    counter = &panel.addChild(make<Digits>(panel.getContentSize(), digitCount), 0, kNodeName);
  const auto maxCount = int64_t(std::pow(10, digitCount)) - 1;
  counter->rollTo(std::clamp<int64_t>(count, 0, maxCount));
}
