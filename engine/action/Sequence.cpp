#include <limits>

#include "engine/action/Actions.h"
#include "engine/scene/Node.h"

namespace {

constexpr int kForEver = -1;

class Wait : public Interval {
 public:
  using Interval::Interval;
  void begin(Node&) override {}
  void apply(Node&, float) override {}
  bool beginsWithFrame() const override { return duration() <= 0; }
};

// Runs steps one after the other, and repeats them. A step may stop or restart this action, or
// remove its node. So all members are updated before isActing() is checked.
class Steps : public Action {
 public:
  Steps(std::vector<Ref<Action>> steps, int rounds)
      : steps_(std::move(steps)), rounds_(steps_.empty() ? 0 : rounds) {}

  void start(Node&) override {
    at_ = 0;
    round_ = 0;
    begun_ = false;
  }

  double advance(Node& target, double seconds) override {
    const bool newRound = at_ == 0 && !begun_;
    double leftBefore = newRound ? seconds : std::numeric_limits<double>::max();
    for (bool midFrame = false; round_ != rounds_; midFrame = true) {
      Action& step = *steps_[at_];
      if (!begun_) {
        if (midFrame && step.beginsWithFrame()) return kRunning;
        step.start(target);
        begun_ = true;
      }
      seconds = step.advance(target, seconds);
      if (seconds < 0) return kRunning;
      begun_ = false;
      if (++at_ == steps_.size()) {
        at_ = 0;
        const bool more = ++round_ != rounds_;
        // A round that takes no time ends the frame.
        if (more && seconds >= leftBefore) return kRunning;
        leftBefore = seconds;
      }
      if (!target.isActing()) return kRunning;
    }
    return seconds;
  }

  bool beginsWithFrame() const override { return rounds_ != 0 && steps_[0]->beginsWithFrame(); }

 private:
  std::vector<Ref<Action>> steps_;
  int rounds_, round_ = 0;
  size_t at_ = 0;
  bool begun_ = false;  // whether the step at_ has started
};

class Spawn : public Action {
 public:
  explicit Spawn(std::vector<Ref<Action>> parts) : parts_(std::move(parts)) {}

  void start(Node& target) override {
    ended_.assign(parts_.size(), false);
    for (auto& part : parts_) part->start(target);
  }

  double advance(Node& target, double seconds) override {
    double left = seconds;  // after the part that ends last
    bool running = false;
    for (size_t i = 0; i < parts_.size(); ++i) {
      if (ended_[i]) continue;
      const double rest = parts_[i]->advance(target, seconds);
      ended_[i] = rest >= 0;
      if (!target.isActing()) return kRunning;
      running |= rest < 0;
      left = std::min(left, rest);
    }
    return running ? kRunning : left;
  }

 private:
  std::vector<Ref<Action>> parts_;
  std::vector<bool> ended_;
};

class Speed : public Action {
 public:
  Speed(Ref<Action> action, float factor) : action_(std::move(action)), factor_(factor) {}

  void start(Node& target) override { action_->start(target); }
  double advance(Node& target, double seconds) override {
    const double left = action_->advance(target, seconds * factor_);
    return left > 0 ? left / factor_ : left;
  }

 private:
  Ref<Action> action_;
  float factor_;
};

}  // namespace

Ref<Interval> wait(double seconds) { return make<Wait>(seconds); }

Ref<Action> sequence(std::vector<Ref<Action>> steps) { return make<Steps>(std::move(steps), 1); }
Ref<Action> repeat(Ref<Action> action, int times) {
  return make<Steps>(std::vector{std::move(action)}, std::max(times, 0));
}
Ref<Action> repeatForever(Ref<Action> action) {
  return make<Steps>(std::vector{std::move(action)}, kForEver);
}
Ref<Action> spawn(std::vector<Ref<Action>> parts) { return make<Spawn>(std::move(parts)); }
Ref<Action> speed(Ref<Action> action, float factor) {
  return make<Speed>(std::move(action), factor);
}
