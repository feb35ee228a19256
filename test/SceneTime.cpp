/*
 * Checks how much time actions, updates and timers get while a scene runs. Each test steps the
 * director frame by frame, then reads from an action the seconds it was given, or from the event
 * log which callbacks ran. The cases are a node outside the scene, a scene covered by another,
 * work started in the middle of a frame, actions that stop or restart others, and a stay in the
 * background.
 */
#include "engine/core/Clock.h"
#include "engine/core/Scheduler.h"
#include "engine/file/UserDefault.h"
#include "test/SceneFixture.h"

namespace {

class TimedAction : public Action {  // runs for this time, then calls a function
 public:
  TimedAction(double seconds, std::function<void()> done = {})
      : seconds_(seconds), done_(std::move(done)) {}
  void start(Node&) override { passed = 0; }
  double advance(Node&, double seconds) override {
    passed += seconds;
    // Ten steps of 0.1 add up to a little less than 1 in floating point; without the tolerance
    // such an action would need an eleventh step.
    if (passed + 1e-9 < seconds_) return kNotFinished;
    if (done_) done_();
    return passed - seconds_;
  }
  // Stays -1 until start(), which tells an action that never started from one that has had no time
  // yet.
  double passed = -1;

 private:
  double seconds_;
  std::function<void()> done_;
};

class SceneTime : public SceneFixture {
 protected:
  Ref<Node> node = Ref(&scene->addChild(make<Node>()));
};

TEST_F(SceneTime, ActionsRunOnlyWhileTheirNodeIsShown) {
  auto action = make<TimedAction>(10);
  auto detachedNode = make<Node>();
  detachedNode->runAction(action);
  step(3);
  EXPECT_EQ(action->passed, -1) << "The action must not run before its node is in the scene.";
  scene->addChild(detachedNode);
  step(2);
  EXPECT_NEAR(action->passed, 0.2, 1e-9);
  // With false the node isn't cleaned up and keeps its action; the plain call at the end drops it.
  detachedNode->removeFromParent(false);
  step(5);
  scene->addChild(detachedNode);
  step();
  EXPECT_NEAR(action->passed, 0.3, 1e-9) << "The action must pause while its node is removed.";
  director().pushScene(make<Scene>());
  step(5);
  director().popScene();
  step(2);  // the scene returns in the first frame, and its actions run from the second
  EXPECT_NEAR(action->passed, 0.4, 1e-9) << "The action must pause while its scene is covered.";
  detachedNode->removeFromParent();
  EXPECT_EQ(detachedNode->actionCount(), 0u);
}

// The time of a frame has passed before its callbacks run. So it doesn't count for what they start.
TEST_F(SceneTime, WhatStartsInAFrameRunsFromTheNextOne) {
  auto action = make<TimedAction>(10);
  double updated = 0;
  scheduler().after(nullptr, 0, [&] {
    node->runAction(action);
    node->scheduleUpdate([&](double seconds) { updated += seconds; });
  });
  step();
  EXPECT_EQ(action->passed, -1);
  step();
  EXPECT_NEAR(action->passed, 0.1, 1e-9);
  EXPECT_NEAR(updated, 0.1, 1e-9);
}

TEST_F(SceneTime, ActionsMayStopAndStartOthers) {
  auto otherNode = make<Node>();
  // Due in its first frame, so it fails the test unless the action before it stops it in time.
  auto never = make<TimedAction>(0, [] { ADD_FAILURE() << "This action was stopped."; });
  Ref<TimedAction> restarting = make<TimedAction>(0.1, [&] {
    eventLog += "again ";
    // Each run logs 6 characters. After the first the size is 6 and the action starts again, after
    // the second it is 12 and ends.
    if (eventLog.size() < 12) node->runAction(restarting);
  });
  node->runAction(make<TimedAction>(0, [&] {
    eventLog += "first ";
    node->stopAction(*never);
    otherNode->removeFromParent();
  }));
  node->runAction(never);
  scene->addChild(otherNode).runAction(
      make<TimedAction>(0, [] { ADD_FAILURE() << "The node of this action was removed."; }));
  step();
  EXPECT_EQ(takeEventLog(), "first ");
  EXPECT_EQ(node->actionCount(), 0u);

  node->runAction(restarting);
  step(5);
  EXPECT_EQ(takeEventLog(), "again again ");

  bool isActing = false;
  auto checkAfter = [&](auto change) {
    return [&, change] {
      change();
      isActing = node->isCurrentActionRunning();
    };
  };
  node->runAction(make<TimedAction>(0, checkAfter([] {})));
  step();
  EXPECT_TRUE(isActing);
  node->runAction(make<TimedAction>(0, checkAfter([&] { node->stopAllActions(); })));
  step();
  EXPECT_FALSE(isActing);

  // Tag 4 is used twice: stopping by tag must remove both.
  node->runAction(make<TimedAction>(9), 4);
  node->runAction(make<TimedAction>(9), 4);
  node->runAction(make<TimedAction>(9), 5);
  node->stopActionByTag(4);
  EXPECT_EQ(node->actionCount(), 1u);
  EXPECT_EQ(node->getActionByTag(5)->tag, 5);
}

TEST_F(SceneTime, NothingRunsInTheBackground) {
  stopClocks(1'000'000);
  auto action = make<TimedAction>(10);
  node->runAction(action);
  int ticks = 0;
  scheduler().everyFrame(nullptr, [&](double) { ++ticks; });
  director().onBackground.connect(nullptr, [&] { eventLog += "away "; });
  director().onForeground.connect(nullptr, [&] { eventLog += "back "; });
  userDefault().set("gold", 7);
  director().enterBackground();
  director().enterBackground();
  EXPECT_EQ(UserDefault().getInteger("gold"), 7)
      << "Settings must be saved, as the system may end the program in the background.";
  step(400, 1);
  EXPECT_EQ(ticks, 0);
  director().enterForeground();
  director().enterForeground();
  step();
  EXPECT_EQ(ticks, 1);
  EXPECT_NEAR(action->passed, 0.1, 1e-9);
  // 1,000,000 at the start, 400 steps of 1000 ms in the background and one of 100 ms give
  // 1,400,100.
  EXPECT_EQ(wallMillis(), 1'400'100) << "The clocks must continue.";
  EXPECT_EQ(takeEventLog(), "away back ");
}

}  // namespace
