/*
 * Animates a number by writing it into a label as an interval progresses. countTo() only creates
 * the action; the label is the node that runs it.
 */
#include "module/kelpora/script/utils/Numbers.h"

#include <cmath>
#include <string>

#include "engine/node/Label.h"

namespace {

class CountTo : public Interval {
 public:
  CountTo(double seconds, int64_t from, int64_t to) : Interval(seconds), from_(from), to_(to) {}

  void saveStartValues(Node&) override {}
  void apply(Node& target, float progress) override {
    // Rounds to the nearest whole number: from 0 to 10, a progress of 0.25 gives 2.5 and shows 3.
    // The end shows to_ itself, free of rounding errors.
    const int64_t number =
        progress < 1 ? from_ + std::llround(double(to_ - from_) * progress) : to_;
    if (auto* label = dynamic_cast<Label*>(&target)) label->setText(std::to_string(number));
  }

 private:
  int64_t from_, to_;
};

}  // namespace

Ref<Interval> countTo(double seconds, int64_t from, int64_t to) {
  return make<CountTo>(seconds, from, to);
}
