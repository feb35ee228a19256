// Actions: how long they last, in which order they run, and what their callbacks may change.
#include <cmath>

#include "engine/node/Actions.h"
#include "test/SceneFixture.h"

namespace {

class ActionTime : public SceneFixture {
 protected:
  Ref<Node> node = Ref(&scene->addChild(make<Node>()));

  Ref<Action> say(std::string_view word) {
    return call([this, word] { eventLog.append(word) += ' '; });
  }
  // Returns how many frames of this length the action takes.
  int frames(Ref<Action> action, double seconds) {
    int count = 0;
    node->runAction(std::move(action));
    for (; node->actionCount() > 0 && count < 10'000; ++count) step(1, seconds);
    return count;
  }
};

TEST_F(ActionTime, RemainingTimeGoesToNextAction) {
  int steps = 0;
  const auto count = [&] { return sequence(wait(1 / 15.), call([&] { ++steps; })); };
  const std::vector<Ref<Action>> one(52, count());
  for (double rate : {7., 15., 24., 30., 60., 144.}) {
    steps = 0;
    const int expected = int(std::ceil(52 / 15. * rate - 1e-6));
    EXPECT_EQ(frames(repeat(count(), 52), 1 / rate), expected) << rate;
    EXPECT_EQ(frames(sequence(one), 1 / rate), expected) << rate;
    EXPECT_EQ(frames(speed(together(repeat(count(), 104), wait(1)), 2), 1 / rate), expected)
        << rate;
    EXPECT_EQ(steps, 208);
  }
  EXPECT_EQ(frames(sequence(moveBy(0.5, {10, 0}), together(wait(0.3), wait(0.7)), wait(0.8)), 0.4),
            5);
}

TEST_F(ActionTime, ZeroWaitTakesOneFrame) {
  node->runAction(sequence(wait(0), say("first"), wait(0), say("second"),
                           sequence(wait(0), say("third")), say("at once")));
  step();
  EXPECT_EQ(takeEventLog(), "first ");
  step();
  EXPECT_EQ(takeEventLog(), "second ");
  step();
  EXPECT_EQ(takeEventLog(), "third at once ");

  // A loop that takes no time runs once a frame, however it is written.
  for (const auto& loop : {say("x"), sequence(say("x"), wait(0)), sequence(wait(0), say("x")),
                           sequence(moveBy(0, {}), say("x")), together(say("x"), wait(0))}) {
    node->runAction(repeatForever(loop));
    step(3);
    EXPECT_EQ(takeEventLog(), "x x x ");
    node->stopAllActions();
  }
  EXPECT_EQ(frames(sequence(repeat(say("x"), 0), sequence(std::vector<Ref<Action>>{})), 0.1), 1);
  EXPECT_EQ(takeEventLog(), "");
}

TEST_F(ActionTime, CallbacksMayStopAndRestartActions) {
  const auto never = [this] { return say("never"); };
  node->runAction(sequence(say("stop"), call([&] { node->stopAllActions(); }), never()));
  step(2);
  EXPECT_EQ(takeEventLog(), "stop ");

  int rounds = 0;
  Ref<Action> restarting;
  restarting = sequence(say("again"), call([&] {
                          if (++rounds < 3) node->runAction(restarting);
                        }),
                        say("end"));
  node->runAction(restarting);
  step(5);
  EXPECT_EQ(takeEventLog(), "again again again end ");
  restarting = nullptr;

  // If an action throws, the next ones still run.
  node->runAction(sequence(call([] { throw ProgramError("oops"); }), say("on")));
  step();
  EXPECT_EQ(takeEventLog(), "on ");
  EXPECT_NE(takeErrors().find("oops"), std::string::npos);

  // If a node is removed but keeps its actions, they continue when it is added again.
  node->runAction(sequence(removeSelf(false), say("back")));
  step(3);
  EXPECT_EQ(node->getParent(), nullptr);
  scene->addChild(node);
  step();
  EXPECT_EQ(takeEventLog(), "back ");

  // The action removes the last reference to its node.
  node->runAction(
      together(sequence(say("gone"), removeSelf(), never()), sequence(wait(0), never())));
  node = nullptr;
  step(2);
  EXPECT_EQ(takeEventLog(), "gone ");
}

}  // namespace
