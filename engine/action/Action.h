// Something that happens to a node over time. Make one with the functions of Actions.h and hand it
// to Node::runAction. An action that was stopped or has ended can run again, on any node.
#pragma once

#include "engine/core/Object.h"

class Node;

class Action : public Object {
 public:
  // Called once when it starts to run, and again for each repetition.
  virtual void start(Node& target) = 0;
  // Lets time pass. Answers the time left over when it has ended (0 or more), which goes into what
  // follows it in a sequence, or kRunning.
  virtual double advance(Node& target, double seconds) = 0;

  static constexpr double kRunning = -1;

  // True for a wait of 0 and for what starts with one: when its turn comes in the middle of a
  // frame, it begins with the next.
  virtual bool beginsWithFrame() const { return false; }

  int tag = 0;
  Weak<Node> runner;  // the latest
};

// An action with a known length that can be asked for any moment of it, and so can be eased.
class Interval : public Action {
 public:
  explicit Interval(double duration) : duration_(duration) {}

  void start(Node& target) override;
  double advance(Node& target, double seconds) override;
  double duration() const { return duration_; }

  virtual void begin(Node& target) = 0;  // remember where the target stands
  virtual void apply(Node& target,
                     float part) = 0;  // 0 at the start, 1 at the end; eases go beyond

 private:
  double duration_, elapsed_ = 0;
};
