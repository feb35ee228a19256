// Timers of the whole program. They go on while a scene is covered and stand still while the app is
// suspended. Each belongs to an owner and ends with it; a null owner means "until cancelled".
#pragma once

#include <cstdint>
#include <functional>
#include <map>

#include "engine/core/Object.h"

using TimerId = uint64_t;  // 0 is never a timer

class Scheduler {
 public:
  TimerId everyFrame(const Object* owner, std::function<void(double seconds)> tick);
  // Fires first after one interval; late frames do not make it catch up in a burst.
  TimerId every(const Object* owner, double interval, std::function<void()> tick);
  // Fires once, in a later frame than this one, and is gone before its call runs.
  TimerId after(const Object* owner, double delay, std::function<void()> call);

  void cancel(TimerId id);  // an unknown or ended one is nothing to do
  bool has(TimerId id) const;
  size_t count() const;

  void tick(double seconds);

 private:
  struct Timer {
    AliveCheck owner;
    double interval = 0, waited = 0;
    bool once = false;
    std::function<void(double)> call;
  };
  TimerId add(Timer timer);
  void run(std::map<TimerId, Timer>::iterator entry, double seconds);

  std::map<TimerId, Timer> timers_;
  TimerId last_ = 0;
};

Scheduler& scheduler();
