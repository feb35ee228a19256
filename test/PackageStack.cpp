// The stack of a game's screens: which functions of each screen are called, and in which order.
// Each function logs the name of its screen and a sign.
#include "engine/core/Text.h"
#include "module/sdk/VQSDK.h"
#include "module/sdk/scenestack/SceneStack.h"
#include "test/ServerFixture.h"

namespace {

class PackageStack : public ServerFixture {
 protected:
  // The signs in the log: + resumed, ( entering, ) entered, - paused, x removed from the stack, ~
  // destroyed, and a colon before the name of a message. Removal and destruction are separate,
  // because a screen can live on while its scene is still visible.
  struct Screen : SceneController {
    explicit Screen(const Value& params) : SceneController(params) {}
    ~Screen() override { log += name() + "~ "; }
    std::string name() const { return params()["name"].toText(); }

    void onResume() override { log += name() + "+ "; }
    void onSceneEnter() override { log += name() + "( "; }
    void onSceneEnterFinish() override { log += name() + ") "; }
    void onPause() override { log += name() + "- "; }
    void onDestory() override { log += name() + "x "; }
    void handleMsg(const Message& message) override { log += name() + ":" + message.name + " "; }
    using SceneController::setDefaultTransition;
    using SceneController::setReplacedByNext;
  };

  void SetUp() override {
    startApp();
    step(2);
    // The log is static, so it may still hold text of the test before.
    log.clear();
  }
  static void step(int frames = 1, double seconds = 0.1) {
    while (frames-- > 0) director().step(seconds);
  }

  // Pushes a screen. Its name is a letter: "a" for id 1.
  static void push(int id, std::function<void(Screen&)> prepare = {}) {
    // prepare is copied into the function, because the controller is often made in a later frame,
    // when push() has long returned.
    const SceneMakers parts{
        .makeController =
            [prepare](const Value& params) {
              auto screen = make<Screen>(params);
              if (prepare) prepare(*screen);
              return screen;
            },
        .makeScene = [](SceneController& controller) { return make<SceneBase>(controller); }};
    // The name follows from the id: 3 gives 'a' + 2, which is "c".
    sceneStack().push(id, parts, {{"name", std::string(1, char('a' + id - 1))}});
  }
  static std::string takeLog() { return std::exchange(log, {}); }

  static inline std::string log;
};

TEST_F(PackageStack, PushHasNoTransitionButPopSlides) {
  push(1);
  EXPECT_EQ(takeLog(), "a+ ") << "The first screen must open inside push().";
  step(2);
  EXPECT_EQ(takeLog(), "a( a) ");
  push(2);
  // The push is already waiting, so the key must not close the first screen.
  director().handleKey(Key::Back);  // too late
  EXPECT_EQ(takeLog(), "");
  step(2);
  EXPECT_EQ(takeLog(), "a- b+ b( b) ");
  EXPECT_FALSE(director().isInTransition());

  director().handleKey(Key::Back);
  step(2);
  // The slide has begun but not ended: b has left the stack without being destroyed, and a has not
  // finished entering. The missing "b~ a) " follows when the transition is over, and then the
  // waiting push of c gets its turn.
  EXPECT_EQ(takeLog(), "b- bx a+ a( ");
  EXPECT_TRUE(director().isInTransition());
  push(3);  // waits until the transition ends
  step(2);
  EXPECT_EQ(takeLog(), "");
  step(3);
  EXPECT_EQ(takeLog(), "b~ a) a- c+ c( c) ");
}

TEST_F(PackageStack, InterruptedTransitionBlocksNothing) {
  push(1);
  push(2);
  step(2);
  sceneStack().pop();
  step(2);
  ASSERT_TRUE(director().isInTransition());
  sceneStack().removeToHall();
  // This cuts the slide off before its end. If the stack went on waiting for that end, the pushes
  // below would never open a screen.
  director().replaceScene(make<Scene>());
  step(2);
  takeLog();
  push(3);
  step(1);
  push(4);
  step(2);
  EXPECT_EQ(takeLog(), "c+ c( c) c- d+ d( d) ");
}

TEST_F(PackageStack, RemovesSeveralScreens) {
  for (int id : {1, 2, 3, 4}) {
    push(id);
    step(2);
  }
  takeLog();
  push(5);  // dropped by removeTo()
  sceneStack().removeTo(2);
  // The screen in the middle isn't visible, so it goes immediately. The front screen d stays until
  // the slide back to b is over.
  EXPECT_EQ(takeLog(), "cx c~ ");
  step(6);
  EXPECT_EQ(takeLog(), "d- dx b+ b( d~ b) ");
  // Neither call has an effect: 7 is not on the stack, and 2 is already at the top.
  sceneStack().removeTo(7);
  sceneStack().removeTo(2);
  step(2);
  EXPECT_EQ(takeLog(), "");

  sceneStack().pop();
  push(6);
  sceneStack().removeToHall();
  step(2);
  EXPECT_EQ(takeLog(), "ax a~ b- bx ") << "A pending push must be dropped, too.";
}

TEST_F(PackageStack, ControllerOutlivesNodesOfItsScene) {
  // The child logs its end, which shows that the controller is still there when the nodes of its
  // scene are destroyed.
  struct Child : Node {
    ~Child() override { log += "child~ "; }
  };
  push(1);
  step(2);
  sceneStack().getTop()->getScene()->addChild(make<Child>());
  takeLog();
  sceneStack().removeToHall();
  director().replaceScene(make<Scene>());
  step();
  EXPECT_EQ(takeLog(), "a- ax child~ a~ ");
}

TEST_F(PackageStack, PassageIsSkippedOnTheWayBack) {
  push(1, [](Screen& screen) { screen.setDefaultTransition(false); });
  // This screen gives way when the next one opens, so popping c leads directly to a.
  push(2, [](Screen& screen) { screen.setReplacedByNext(); });
  step(2);
  push(3);
  step(2);
  takeLog();
  sceneStack().pop();
  sceneStack().pop();  // removes the same screen, so it has no effect
  step(2);
  EXPECT_EQ(takeLog(), "c- cx a+ a( a) c~ ") << "This screen has no transition.";
}

TEST_F(PackageStack, FailedPushKeepsCurrentScreen) {
  push(1);
  step(2);
  // The exception is thrown while the controller is being made. It must end up among the errors
  // and leave the first screen in front.
  push(2, [](Screen&) { throw ProgramError("no picture"); });
  step(2);
  EXPECT_NE(takeErrors().find("no picture"), std::string::npos);
  EXPECT_TRUE(sceneStack().isInFront(*sceneStack().getTop()));
  EXPECT_EQ(sceneStack().getTop()->getSceneId(), 1);
}

TEST_F(PackageStack, MessagesReachOnlyTheFrontScreen) {
  push(1);
  push(2);
  step(2);
  takeLog();
  sceneStack().dispatch({.name = "news"});
  EXPECT_EQ(takeLog(), "b:news ");
  director().enterBackground();
  // In the background no screen gets the message, so it must not appear in the log.
  sceneStack().dispatch({.name = "lost"});
  push(3);
  EXPECT_EQ(takeLog(), "b- c+ ")
      << "No frames run in the background, so this must happen immediately.";
  director().enterForeground();
  step();
  EXPECT_EQ(takeLog(), "c( c) ");
}

TEST_F(PackageStack, DeviceMaySleepWithoutInput) {
  ScriptedHost phone({.platform = "android"});
  const auto takeCalls = [&] {
    std::string flags;
    for (const auto& call : std::exchange(phone.calls, {}))
      flags += call.operation + " " + describe(call.arguments) + " ";
    return flags;
  };
  push(1);
  // After 89 frames of 10 seconds, 890 seconds in all, the screen is still kept on. The 5 frames
  // below bring the time to 940 seconds, and by then the device has been allowed to sleep.
  step(89, 10);
  EXPECT_EQ(takeCalls(), "");
  step(5, 10);
  EXPECT_EQ(takeCalls(), "keepScreenOn [false] ");
  director().touchDown(0, {1, 1});
  EXPECT_EQ(takeCalls(), "keepScreenOn [true] ");
}

}  // namespace
