/*
 * Combines actions: one after the other, repeated, at the same time or at another speed. advance()
 * returns the seconds that an action didn't need, or a negative number while it is running. Steps
 * hands that rest to the next step in the same frame, so a chain loses no time between its steps.
 * start() must come before advance() and resets the run, which lets Steps repeat the same action.
 */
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
  // A wait without a duration puts off what follows to the next frame: Steps doesn't begin it in
  // the middle of a frame.
  bool beginsWithFrame() const override { return duration() <= 0; }
};

// Runs steps one after the other, and repeats them. A step may stop or restart this action, or
// remove its node. So all members are updated before isActing() is checked.
class Steps : public Action {
 public:
  // Without steps there are no rounds either, so advance() ends at once and beginsWithFrame()
  // doesn't touch a first step that isn't there.
  Steps(std::vector<Ref<Action>> steps, int rounds)
      : steps_(std::move(steps)), rounds_(steps_.empty() ? 0 : rounds) {}

  void start(Node&) override {
    stepIndex_ = 0;
    round_ = 0;
    isStepRunning_ = false;
  }

  double advance(Node& target, double seconds) override {
    const bool isNewRound = stepIndex_ == 0 && !isStepRunning_;
    // A round that is already under way has taken time in earlier frames. The largest number keeps
    // it from counting as a round that takes no time.
    double secondsBeforeRound = isNewRound ? seconds : std::numeric_limits<double>::max();
    for (bool isMidFrame = false; round_ != rounds_; isMidFrame = true) {
      Action& step = *steps_[stepIndex_];
      if (!isStepRunning_) {
        if (isMidFrame && step.beginsWithFrame()) return kRunning;
        step.start(target);
        isStepRunning_ = true;
      }
      seconds = step.advance(target, seconds);
      if (seconds < 0) return kRunning;
      isStepRunning_ = false;
      if (++stepIndex_ == steps_.size()) {
        stepIndex_ = 0;
        // Rounds can be endless: repeatForever() with an action that uses no time would otherwise
        // never leave this loop.
        const bool hasMoreRounds = ++round_ != rounds_;
        // A round that takes no time ends the frame.
        if (hasMoreRounds && seconds >= secondsBeforeRound) return kRunning;
        secondsBeforeRound = seconds;
      }
      if (!target.isActing()) return kRunning;
    }
    return seconds;
  }

  bool beginsWithFrame() const override { return rounds_ != 0 && steps_[0]->beginsWithFrame(); }

 private:
  std::vector<Ref<Action>> steps_;
  int rounds_, round_ = 0;
  size_t stepIndex_ = 0;
  bool isStepRunning_ = false;
};

class Spawn : public Action {
 public:
  explicit Spawn(std::vector<Ref<Action>> actions) : actions_(std::move(actions)) {}

  void start(Node& target) override {
    hasEnded_.assign(actions_.size(), false);
    for (auto& action : actions_) action->start(target);
  }

  double advance(Node& target, double seconds) override {
    double remaining = seconds;  // after the action that ends last
    bool isRunning = false;
    for (size_t i = 0; i < actions_.size(); ++i) {
      if (hasEnded_[i]) continue;
      const double rest = actions_[i]->advance(target, seconds);
      hasEnded_[i] = rest >= 0;
      // The action may have stopped the target's actions or removed the target, so the others are
      // not advanced any more. Its own end is noted before that.
      if (!target.isActing()) return kRunning;
      isRunning |= rest < 0;
      // The smallest rest belongs to the action that ended last: of 0.03 and 0.01 seconds, 0.01 is
      // passed on. Without actions all of the time is left.
      remaining = std::min(remaining, rest);
    }
    return isRunning ? kRunning : remaining;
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
    const double remaining = action_->advance(target, seconds * factor_);
    // The rest is converted back to the time outside. With factor 2, 0.1 seconds become 0.2
    // inside, and a rest of 0.05 there is 0.025 here. The negative number of a running action must
    // pass unchanged.
    return remaining > 0 ? remaining / factor_ : remaining;
  }

 private:
  Ref<Action> action_;
  float factor_;
};

}  // namespace

Ref<Interval> wait(double seconds) { return make<Wait>(seconds); }

Ref<Action> sequence(std::vector<Ref<Action>> steps) { return make<Steps>(std::move(steps), 1); }
Ref<Action> repeat(Ref<Action> action, int times) {
  // A count of -1 would mean for ever, so negative counts become 0, which ends at once.
  return make<Steps>(std::vector{std::move(action)}, std::max(times, 0));
}
Ref<Action> repeatForever(Ref<Action> action) {
  return make<Steps>(std::vector{std::move(action)}, kForEver);
}
Ref<Action> spawn(std::vector<Ref<Action>> actions) { return make<Spawn>(std::move(actions)); }
Ref<Action> speed(Ref<Action> action, float factor) {
  return make<Speed>(std::move(action), factor);
}
