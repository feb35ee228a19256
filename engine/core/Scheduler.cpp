#include "engine/core/Scheduler.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Errors.h"

TimerId Scheduler::add(Timer timer) {
  timers_.emplace(++last_, std::move(timer));
  return last_;
}

TimerId Scheduler::everyFrame(const Object* owner, std::function<void(double)> tick) {
  return add({.owner = owner, .call = std::move(tick)});
}

TimerId Scheduler::every(const Object* owner, double interval, std::function<void()> tick) {
  return add(
      {.owner = owner, .interval = interval, .call = [tick = std::move(tick)](double) { tick(); }});
}

TimerId Scheduler::after(const Object* owner, double delay, std::function<void()> call) {
  return add(
      {.owner = owner, .interval = delay, .once = true, .call = [call = std::move(call)](double) {
         call();
       }});
}

void Scheduler::cancel(TimerId id) { timers_.erase(id); }

bool Scheduler::has(TimerId id) const {
  const auto found = timers_.find(id);
  return found != timers_.end() && found->second.owner.alive();
}

size_t Scheduler::count() const {
  return std::ranges::count_if(timers_,
                               [](const auto& entry) { return entry.second.owner.alive(); });
}

void Scheduler::tick(double seconds) {
  // A call may add and cancel timers, so each step searches the next one by its number. Timers that
  // are added in this frame have higher numbers than 'last', and wait for the next frame.
  const TimerId last = last_;
  for (auto next = timers_.begin(); next != timers_.end() && next->first <= last;) {
    const TimerId id = next->first;
    run(next, seconds);
    next = timers_.upper_bound(id);
  }
}

void Scheduler::run(std::map<TimerId, Timer>::iterator entry, double seconds) {
  Timer& timer = entry->second;
  if (!timer.owner.alive()) return void(timers_.erase(entry));
  timer.waited += seconds;
  if (timer.waited + kTimeSlack < timer.interval) return;
  timer.waited =
      timer.interval > 0 ? std::fmod(timer.waited + kTimeSlack, timer.interval) - kTimeSlack : 0;

  // Moved out of the timer while it runs, since it may cancel its own timer.
  const TimerId id = entry->first;
  auto call = std::move(timer.call);
  if (timer.once) timers_.erase(entry);
  guarded([&] { call(seconds); });
  if (const auto still = timers_.find(id); still != timers_.end())
    still->second.call = std::move(call);
}
