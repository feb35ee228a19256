/*
 * Combines actions into larger ones: one after the other, repeated, at the same time, or faster
 * and slower. All of them rest on what advance() returns: the seconds left over when an action has
 * ended, or a negative number while it runs. Steps hands this rest to its next step, so a chain
 * loses no time where two steps join. start() must come before the first advance(), and it resets
 * the progress, which lets a repeated action run again.
 */
#include <limits>

#include "engine/node/Actions.h"
#include "engine/node/Node.h"

namespace {

constexpr int kEndlessRounds = -1;

class Wait : public Interval {
 public:
  using Interval::Interval;
  void saveStartValues(Node&) override {}
  void apply(Node&, float) override {}
  // A wait without duration would otherwise end at once. In sequence({a, wait(0), b}), b therefore
  // doesn't start in the frame in which a ends.
  bool mustStartInNewFrame() const override { return durationSeconds() <= 0; }
};

// Runs steps one after the other, and repeats them. A step may stop or restart this action, or
// remove its node. So all members are updated before isCurrentActionRunning() is checked.
class Steps : public Action {
 public:
  // Without steps there are no rounds, even if endless ones were asked for. So advance() returns
  // all its time and doesn't touch steps_[0].
  Steps(std::vector<Ref<Action>> steps, int totalRounds)
      : steps_(std::move(steps)), totalRounds_(steps_.empty() ? 0 : totalRounds) {}

  void start(Node&) override {
    stepIndex_ = 0;
    finishedRounds_ = 0;
    isStepRunning_ = false;
  }

  double advance(Node& target, double seconds) override {
    const bool isNewRound = stepIndex_ == 0 && !isStepRunning_;
    // A round that began in an earlier frame has already taken time, so no rest can reach this
    // limit.
    double secondsLeftBeforeRound = isNewRound ? seconds : std::numeric_limits<double>::max();
    for (bool isMidFrame = false; finishedRounds_ != totalRounds_; isMidFrame = true) {
      Action& step = *steps_[stepIndex_];
      if (!isStepRunning_) {
        // The step isn't marked as running, so the next call starts it. The rest of this frame's
        // time is dropped.
        if (isMidFrame && step.mustStartInNewFrame()) return kNotFinished;
        step.start(target);
        isStepRunning_ = true;
      }
      seconds = step.advance(target, seconds);
      if (seconds < 0) return kNotFinished;
      isStepRunning_ = false;
      if (++stepIndex_ == steps_.size()) {
        stepIndex_ = 0;
        const bool hasMoreRounds = ++finishedRounds_ != totalRounds_;
        // A round that takes no time ends the frame.
        if (hasMoreRounds && seconds >= secondsLeftBeforeRound) return kNotFinished;
        // The next round is measured from here. With 0.1 seconds and a step of 0.04, the rounds
        // leave 0.06 and 0.02, and the third continues in the next frame.
        secondsLeftBeforeRound = seconds;
      }
      if (!target.isCurrentActionRunning()) return kNotFinished;
    }
    return seconds;
  }

  bool mustStartInNewFrame() const override {
    return totalRounds_ != 0 && steps_[0]->mustStartInNewFrame();
  }

 private:
  std::vector<Ref<Action>> steps_;
  int totalRounds_, finishedRounds_ = 0;
  size_t stepIndex_ = 0;
  bool isStepRunning_ = false;
};

class Together : public Action {
 public:
  explicit Together(std::vector<Ref<Action>> actions) : actions_(std::move(actions)) {}

  void start(Node& target) override {
    hasEnded_.assign(actions_.size(), false);
    for (auto& action : actions_) action->start(target);
  }

  double advance(Node& target, double seconds) override {
    double secondsLeft = seconds;  // after the action that ends last
    bool isRunning = false;
    for (size_t i = 0; i < actions_.size(); ++i) {
      if (hasEnded_[i]) continue;
      const double actionSecondsLeft = actions_[i]->advance(target, seconds);
      hasEnded_[i] = actionSecondsLeft >= 0;
      if (!target.isCurrentActionRunning()) return kNotFinished;
      isRunning |= actionSecondsLeft < 0;
      // The action that ends last leaves the least time: rests of 0.07 and 0.02 give 0.02.
      secondsLeft = std::min(secondsLeft, actionSecondsLeft);
    }
    return isRunning ? kNotFinished : secondsLeft;
  }

 private:
  std::vector<Ref<Action>> actions_;
  std::vector<bool> hasEnded_;
};

class Speed : public Action {
 public:
  Speed(Ref<Action> action, float factor) : action_(std::move(action)), factor_(factor) {}

  void start(Node& target) override { action_->start(target); }
  double advance(Node& target, double seconds) override {
    // With factor 2, 0.1 seconds count as 0.2 inside. If 0.06 of them are left, 0.03 real seconds
    // are. A negative result is only a signal and isn't scaled.
    const double secondsLeft = action_->advance(target, seconds * factor_);
    return secondsLeft > 0 ? secondsLeft / factor_ : secondsLeft;
  }

 private:
  Ref<Action> action_;
  float factor_;
};

}  // namespace

Ref<Interval> wait(double seconds) { return make<Wait>(seconds); }

Ref<Action> sequence(std::vector<Ref<Action>> steps) { return make<Steps>(std::move(steps), 1); }
Ref<Action> repeat(Ref<Action> action, int times) {
  // A negative number must not get through, since -1 means endless.
  return make<Steps>(std::vector{std::move(action)}, std::max(times, 0));
}
Ref<Action> repeatForever(Ref<Action> action) {
  return make<Steps>(std::vector{std::move(action)}, kEndlessRounds);
}
Ref<Action> together(std::vector<Ref<Action>> actions) {
  return make<Together>(std::move(actions));
}
Ref<Action> speed(Ref<Action> action, float factor) {
  return make<Speed>(std::move(action), factor);
}
