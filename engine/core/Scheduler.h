// Timers that don't depend on a scene. They continue while a scene is covered, and pause while the
// app is suspended. A timer is removed when its owner is deleted. If the owner is null, it runs
// until it is cancelled.
#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "engine/core/Object.h"

using TimerId = uint64_t;  // 0 is never a timer

class Scheduler {
 public:
  TimerId everyFrame(const Object* owner, std::function<void(double seconds)> callback);
  // Calls for the first time after one interval. A late frame causes only one call, even if several
  // are due.
  TimerId every(const Object* owner, double intervalSeconds, std::function<void()> callback);
  // Calls once, in a later frame. The timer is removed before the call.
  TimerId after(const Object* owner, double delaySeconds, std::function<void()> callback);

  void cancel(TimerId id);  // does nothing if the timer has ended
  bool has(TimerId id) const;
  size_t timerCount() const;

  void tick(double seconds);

 private:
  struct Timer {
    AliveCheck owner;
    double intervalSeconds = 0, elapsed = 0;
    bool runsOnce = false;
    std::function<void(double)> callback;
  };
  TimerId add(Timer timer);
  void advanceTimer(std::map<TimerId, Timer>::iterator entry, double seconds);

  std::map<TimerId, Timer> timers_;
  TimerId lastId_ = 0;
};

Scheduler& scheduler();
