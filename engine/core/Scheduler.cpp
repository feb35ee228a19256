#include "engine/core/Scheduler.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Errors.h"

TimerId Scheduler::add(Timer timer) {
  timers_.emplace(++lastId_, std::move(timer));
  return lastId_;
}

TimerId Scheduler::everyFrame(const Object* owner, std::function<void(double)> callback) {
  return add({.owner = owner, .callback = std::move(callback)});
}

TimerId Scheduler::every(const Object* owner, double intervalSeconds,
                         std::function<void()> callback) {
  return add({.owner = owner,
              .intervalSeconds = intervalSeconds,
              .callback = [callback = std::move(callback)](double) { callback(); }});
}

TimerId Scheduler::after(const Object* owner, double delaySeconds, std::function<void()> callback) {
  return add({.owner = owner,
              .intervalSeconds = delaySeconds,
              .runsOnce = true,
              .callback = [callback = std::move(callback)](double) { callback(); }});
}

void Scheduler::cancel(TimerId id) { timers_.erase(id); }

bool Scheduler::has(TimerId id) const {
  const auto found = timers_.find(id);
  return found != timers_.end() && found->second.owner.isAlive();
}

size_t Scheduler::timerCount() const {
  return std::ranges::count_if(timers_,
                               [](const auto& entry) { return entry.second.owner.isAlive(); });
}

void Scheduler::tick(double seconds) {
  // A call may add and cancel timers, so each step searches the next one by its id. Timers that
  // are added in this frame have higher ids than 'lastExistingId', and wait for the next frame.
  const TimerId lastExistingId = lastId_;
  for (auto next = timers_.begin(); next != timers_.end() && next->first <= lastExistingId;) {
    const TimerId id = next->first;
    advanceTimer(next, seconds);
    next = timers_.upper_bound(id);
  }
}

void Scheduler::advanceTimer(std::map<TimerId, Timer>::iterator entry, double seconds) {
  Timer& timer = entry->second;
  if (!timer.owner.isAlive()) return void(timers_.erase(entry));
  timer.elapsed += seconds;
  if (timer.elapsed + kTimeTolerance < timer.intervalSeconds) return;
  timer.elapsed =
      timer.intervalSeconds > 0
          ? std::fmod(timer.elapsed + kTimeTolerance, timer.intervalSeconds) - kTimeTolerance
          : 0;

  // Moved out of the timer while it runs, since it may cancel its own timer.
  const TimerId id = entry->first;
  auto callback = std::move(timer.callback);
  if (timer.runsOnce) timers_.erase(entry);
  runAndReportErrors([&] { callback(seconds); });
  if (const auto found = timers_.find(id); found != timers_.end())
    found->second.callback = std::move(callback);
}
