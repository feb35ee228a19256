/*
 * Checks when a Scheduler runs its callbacks, by ticking it by hand instead of waiting for real
 * time. Each test adds timers to the fixture's scheduler, feeds it frames of a chosen length and
 * compares what the callbacks have changed through captured references. The cases cover due times,
 * timers changed from within a callback, owners that end and exceptions.
 */
#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Scheduler.h"

namespace {

class Owner : public Object {};

struct SchedulerTest : testing::Test {
  void frames(int count, double seconds = 1.0 / 60) {
    while (count-- > 0) timers.tick(seconds);
  }
  std::function<void()> count(int& calls) {
    return [&calls] { ++calls; };
  }
  Scheduler timers;
};

TEST_F(SchedulerTest, TimersRunAtIntervalsAndAfterDelays) {
  int seconds = 0, delayed = 0, immediate = 0;
  double time = 0;
  timers.everyFrame(nullptr, [&](double dt) { time += dt; });
  timers.every(nullptr, 1, count(seconds));
  timers.after(nullptr, 0.5, count(delayed));
  timers.after(nullptr, 0, count(immediate));
  frames(1);
  EXPECT_EQ(immediate, 1);
  frames(58);
  EXPECT_EQ(seconds, 0);
  frames(1);
  EXPECT_EQ(seconds, 1);
  frames(60 * 59);
  EXPECT_EQ(seconds, 60);
  EXPECT_EQ(delayed, 1);
  EXPECT_EQ(immediate, 1);
  EXPECT_NEAR(time, 60, 1e-6);
  frames(1, 10.25);  // a long frame causes only one call, and the next one is on time
  EXPECT_EQ(seconds, 61);
  // The long frame ended at 70.25 s, so 0.75 s more reaches 71. An interval counted from the late
  // call would end only at 71.25.
  frames(1, 0.75);
  EXPECT_EQ(seconds, 62);
}

TEST_F(SchedulerTest, CallbacksMayAddAndCancelTimers) {
  int nested = 0, victim = 0, restarts = 0, added = 0;
  TimerId once = 0, self = 0, doomed = 0;
  once = timers.after(nullptr, 0, [&] {
    EXPECT_FALSE(timers.has(once));  // removed before its callback runs
    // The ids are captured by reference, since doomed gets its value only after this callback has
    // been added. Its timer comes later in the same tick and still must not run.
    timers.cancel(doomed);
    for (int i = 0; i < 100; ++i) timers.after(nullptr, 0, count(added));
  });
  doomed = timers.everyFrame(nullptr, [&](double) { ++victim; });
  std::function<void()> restart = [&] {
    timers.cancel(self);
    if (++restarts < 3) self = timers.every(nullptr, 0, restart);
  };
  self = timers.every(nullptr, 0, restart);
  timers.after(nullptr, 0, [&] { timers.after(nullptr, 0, count(nested)); });
  frames(1);
  EXPECT_EQ(victim, 0);
  EXPECT_EQ(added, 0);  // what is added in a tick waits for the next one
  EXPECT_EQ(nested, 0);
  EXPECT_EQ(restarts, 1);
  frames(3);
  EXPECT_EQ(added, 100);
  EXPECT_EQ(nested, 1);
  EXPECT_EQ(restarts, 3);
  EXPECT_EQ(timers.timerCount(), 0u);
  timers.cancel(once);
  timers.cancel(0);
}

TEST_F(SchedulerTest, TimerEndsWithItsOwner) {
  int calls = 0, killer = 0;
  auto owner = make<Owner>(), otherOwner = make<Owner>();
  // Runs first and ends owner in the middle of a tick, before owner's timer has its turn. killer
  // gets 1 here and 1 from the last timer in each of the two frames: 3.
  timers.after(otherOwner.get(), 0, [&] { owner = nullptr, ++killer; });
  const TimerId id = timers.every(owner.get(), 0, count(calls));
  timers.every(otherOwner.get(), 0, count(killer));
  frames(2);
  EXPECT_EQ(calls, 0);
  EXPECT_FALSE(timers.has(id));
  EXPECT_EQ(killer, 3);
  otherOwner = nullptr;
  EXPECT_EQ(timers.timerCount(), 0u);
}

TEST_F(SchedulerTest, ExceptionIsReportedAndOtherTimersRun) {
  std::string reported;
  setErrorHandler([&](const std::string& message) { reported += message; });
  int calls = 0;
  timers.every(nullptr, 0, [] { throw ProgramError("oops"); });
  timers.every(nullptr, 0, count(calls));
  frames(2);
  // The handler refers to the local string, so it must be removed before that is gone.
  setErrorHandler(nullptr);
  EXPECT_EQ(reported, "oopsoops");
  EXPECT_EQ(calls, 2);
}

}  // namespace
