// An action changes a node over time: it moves, scales or fades it, for example. Create one with
// the functions in Actions.h and start it with Node::runAction. An action that was stopped or has
// ended can run again, on any node.
#pragma once

#include "engine/core/Object.h"

class Node;

class Action : public Object {
 public:
  // Called once when it starts to run, and again for each repetition.
  virtual void start(Node& target) = 0;
  // Advances the action by some seconds. Returns kNotFinished, or the remaining time (0 or more) if
  // the action has ended. The next action of a sequence uses that time.
  virtual double advance(Node& target, double seconds) = 0;

  static constexpr double kNotFinished = -1;

  // True for a wait of 0, and for a sequence that begins with one. If such an action is due in the
  // middle of a frame, it starts with the next frame.
  virtual bool mustStartInNewFrame() const { return false; }

  int tag = 0;
  Weak<Node> lastNode;  // the node that ran it last
};

// An action with a known duration. Each moment can be applied directly, so ease() can change the
// timing.
class Interval : public Action {
 public:
  explicit Interval(double durationSeconds) : durationSeconds_(durationSeconds) {}

  void start(Node& target) override;
  double advance(Node& target, double seconds) override;
  double durationSeconds() const { return durationSeconds_; }

  virtual void saveStartValues(Node& target) = 0;  // saves the start values of the target
  // 'progress' is 0 at the start and 1 at the end. Some eases go beyond.
  virtual void apply(Node& target, float progress) = 0;

 private:
  double durationSeconds_, elapsed_ = 0;
};
