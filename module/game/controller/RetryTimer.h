// For a question that nobody may be left alone with: it is asked again after ten seconds without an
// answer, and given up after ten more. While the line is being renewed nothing is given up: whoever
// asked does so anew when the player is back.
#pragma once

#include <functional>
#include <utility>

#include "engine/core/Scheduler.h"

class RetryTimer : public Object {
 public:
  void start(std::function<void()> question, std::function<void()> giveUp);
  bool isRunning() const { return timer_ != 0; }
  void stop() { scheduler().cancel(std::exchange(timer_, 0)); }  // answered, or of no interest now

 private:
  TimerId timer_ = 0;
};
