#include "module/hall2/script/component/RollingDigits.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <vector>

#include "engine/action/Actions.h"
#include "engine/draw/Clip.h"
#include "engine/draw/Label.h"

namespace {

constexpr std::string_view kName = "digits";

// Each digit is a strip with 0 to 9 and another 0, cut off by its window. Positions are in digits.
class Digits : public Node {
 public:
  Digits(Size room, size_t count) : height_(room.height) {
    const float width = room.width / float(count);
    for (size_t i = 0; i < count; ++i) {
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
    if (count == shown_) return;
    const bool forward = count > shown_;
    shown_ = count;
    for (size_t i = wheels_.size(); i-- > 0; count /= 10) {
      Wheel& wheel = wheels_[i];
      wheel.from = std::fmod(wheel.at, 10.0);
      wheel.to = double(count % 10);
      if (forward && wheel.to < wheel.from) wheel.to += 10;
      if (!forward && wheel.to > wheel.from) wheel.from += 10;
    }
    past_ = 0;
    scheduleUpdate([this](double seconds) { roll(seconds); });
  }
  std::string describeSelf() const override { return std::to_string(shown_); }

 private:
  struct Wheel {
    Node* strip;
    double at = 0, from = 0, to = 0;
  };

  void roll(double seconds) {
    constexpr double kSeconds = 3;
    past_ = std::min(1.0, past_ + seconds / kSeconds);
    const double part = eased(Ease::Out, float(past_));
    for (Wheel& wheel : wheels_) {
      wheel.at = std::lerp(wheel.from, wheel.to, part);  // exactly the digit at the end
      wheel.strip->setPositionY(height_ * float(std::fmod(wheel.at, 10.0)));
    }
    if (past_ == 1) unscheduleUpdate();
  }

  const float height_;
  std::vector<Wheel> wheels_;
  int64_t shown_ = 0;
  double past_ = 0;  // how far the animation is, 0 to 1
};

}  // namespace

void rollDigits(Node& panel, size_t digits, int64_t count) {
  auto* counter = dynamic_cast<Digits*>(panel.findChild(kName));
  if (!counter) counter = &panel.addChild(make<Digits>(panel.getContentSize(), digits), 0, kName);
  const auto most = int64_t(std::pow(10, digits)) - 1;
  counter->rollTo(std::clamp<int64_t>(count, 0, most));
}
