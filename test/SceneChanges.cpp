// Changing scenes, with and without transitions. LoggingNode explains the signs in the log.
#include "engine/core/Text.h"
#include "engine/draw/Canvas.h"
#include "engine/file/Files.h"
#include "test/SceneFixture.h"

namespace {

class SceneChanges : public SceneFixture {
 protected:
  // Replaces the empty scene of the base fixture with a. Clearing the log removes the signs of a's
  // own entry, so each test starts with an empty log.
  SceneChanges() {
    director().replaceScene(a);
    step();
    takeEventLog();
  }
  Ref<LoggingNode<Scene>> loggingScene(const char* name) {
    return make<LoggingNode<Scene>>(eventLog, name);
  }

  // All three write to the same log, which shows the order of events across scenes.
  Ref<LoggingNode<Scene>> a = loggingScene("a"), b = loggingScene("b"), c = loggingScene("c");
};

// A change waits for the next frame, and a later one takes its place: b never enters, so the log
// has no sign of it.
TEST_F(SceneChanges, LastChangeOfAFrameIsUsed) {
  director().replaceScene(b);
  director().replaceScene(c);
  EXPECT_EQ(director().getRunningScene(), a.get());
  EXPECT_EQ(takeEventLog(), "") << "The scene must change in the next frame.";
  step();
  EXPECT_EQ(takeEventLog(), "a- ax c+ c! ");
  EXPECT_EQ(director().getRunningScene(), c.get());
}

// The scenes form a stack. Replacing changes only its top, so a still lies below c and enters
// again after the pop. The last scene can't be popped, and a push and a pop within one frame
// cancel out.
TEST_F(SceneChanges, PushCoversSceneAndPopReturnsToIt) {
  director().pushScene(b);
  step();
  EXPECT_EQ(takeEventLog(), "a- b+ b! ") << "a covered scene is not cleaned up";
  director().replaceScene(c);
  step();
  EXPECT_EQ(takeEventLog(), "b- bx c+ c! ");
  director().popScene();
  step();
  EXPECT_EQ(takeEventLog(), "c- cx a+ a! ");
  EXPECT_THROW(director().popScene(), ProgramError);
  director().pushScene(b);
  director().popScene();
  step();
  EXPECT_EQ(takeEventLog(), "");
}

// Both scenes are entered while the transition runs. The old one leaves, and the new one gets its
// "!", only in the frame that ends it. An unknown transition name changes the scene at once.
TEST_F(SceneChanges, TransitionsReportTheirEnd) {
  director().replaceScene(b, Transition::named("slideinl", 0.3));
  step();
  EXPECT_EQ(takeEventLog(), "b+ ");
  EXPECT_TRUE(director().isInTransition());
  step(2);
  EXPECT_EQ(takeEventLog(), "");
  step();
  EXPECT_EQ(takeEventLog(), "a- ax b! ");
  EXPECT_FALSE(director().isInTransition());

  director().replaceScene(c, Transition::named("no such way", 0.3));
  step();
  EXPECT_EQ(takeEventLog(), "b- bx c+ c! ");
}

// The fade is completed before the push takes effect, all in one frame: a is cleaned up and b gets
// its "!", then b is covered by c without a cleanup.
TEST_F(SceneChanges, InterruptedTransitionReportsItsEndToo) {
  director().replaceScene(b, Transition::named("fade", 10));
  step();
  director().pushScene(c);
  step();
  EXPECT_EQ(takeEventLog(), "b+ a- ax b! b- c+ c! ");
}

// The start of the transition cancels the touch that a has claimed. Until it ends, new touches and
// keys reach neither scene, and afterwards only b.
TEST_F(SceneChanges, TouchesAndKeysWaitForEndOfTransition) {
  for (auto* scene : {a.get(), b.get()}) {
    scene->setTouchListener({.began =
                                 [&, scene](auto&) {
                                   eventLog += scene->getName() + " touched ";
                                   return TouchClaim::Yes;
                                 },
                             .cancelled = [&](auto&) { eventLog += "cancelled "; }});
    director().addKeyListener(*scene, [&, scene](Key) { eventLog += scene->getName() + " key "; });
  }
  director().touchDown(0, {1, 1});
  director().handleKey(Key::Back);
  EXPECT_EQ(takeEventLog(), "a touched a key ");
  director().replaceScene(b, Transition::named("slideinr", 0.1));
  step();
  director().touchDown(1, {1, 1});
  director().handleKey(Key::Back);
  EXPECT_EQ(takeEventLog(), "b+ cancelled ");
  step();
  director().touchDown(1, {1, 1});
  director().handleKey(Key::Back);
  EXPECT_EQ(takeEventLog(), "a- ax b! b touched b key ");
}

// Off screen, a frame is drawn only if its picture is saved.
TEST_F(SceneChanges, ScenesSlidePastEachOther) {
  // Logs where the canvas puts the node's origin, so the log shows the position of each drawn
  // scene in drawing order.
  class Mark : public Node {
   public:
    explicit Mark(std::string& log) : log_(log) {}
    void draw(Canvas& canvas) override {
      auto [x, y] = canvas.state.transform.apply(Vec2{});
      log_ += textf("%g,%g ", x, y);
    }
    std::string& log_;
  };
  for (auto* scene : {a.get(), b.get(), c.get()}) scene->addChild(make<Mark>(eventLog));
  auto shoot = [&] {
    takeEventLog();
    director().saveScreenshot("shots/scene.png",
                              [&](bool saved) { eventLog += saved ? "saved" : "lost"; });
    step();
    return takeEventLog();
  };
  EXPECT_EQ(shoot(), "0,0 saved");
  // A PNG file starts with one byte that isn't text, followed by the letters "PNG".
  EXPECT_EQ(files().read("shots/scene.png").value_or("").substr(1, 3), "PNG");
  step();
  EXPECT_EQ(takeEventLog(), "");

  director().replaceScene(b, Transition::named("slideinl", 0.2));
  step();
  // The scenes stay one design width apart: with a at 960, b is at 960 - 1280 = -320.
  EXPECT_EQ(shoot(), "960,0 -320,0 saved");
  step();
  director().replaceScene(c, Transition::named("fade", 0.2));
  // Only one position is logged, so this frame of the fade draws a single scene.
  EXPECT_EQ(shoot(), "c+ 0,0 saved");
}

// FixedWidth keeps the width and derives the height: 640 x 480 has scale 0.5, so the height is 480
// / 0.5 = 960. ShowAll keeps the design size and centres it: 720 becomes 360 pixels, which leaves
// (480 - 360) / 2 = 60 above and below. Frame pixels count downwards, so the lower left corner has
// the larger y.
TEST_F(SceneChanges, DesignAreaFitsFrame) {
  struct {
    Size frame;
    FitPolicy policy;
    Size design;
    Vec2 origin, top;  // pixels of the design area's lower left and upper right
  } cases[] = {
      {{1280, 720}, FitPolicy::FixedWidth, {1280, 720}, {0, 720}, {1280, 0}},
      {{640, 480}, FitPolicy::FixedWidth, {1280, 960}, {0, 480}, {640, 0}},
      {{640, 480}, FitPolicy::ShowAll, {1280, 720}, {0, 420}, {640, 60}},
      {{2000, 720}, FitPolicy::ShowAll, {1280, 720}, {360, 720}, {1640, 0}},
  };
  for (auto& [frame, policy, design, origin, top] : cases) {
    // The frame size is set first, because FixedWidth derives the design height from it.
    director().setFrameSize(frame);
    director().setDesignResolution({1280, 720}, policy);
    EXPECT_EQ(director().getDesignSize(), design);
    EXPECT_EQ(a->getContentSize(), design);
    EXPECT_EQ(director().designToFrame().apply(Vec2{0, 0}), origin);
    EXPECT_EQ(director().designToFrame().apply(Vec2{design.width, design.height}), top);
  }
  // The frame is still 2000 x 720 from the last case, so the scale is 1.5625 and the height 720 /
  // 1.5625 = 460.8. The new frame size alone doesn't change this height, which leaves (720 -
  // 460.8) / 2 = 129.6 pixels below the area.
  director().setDesignResolution({1280, 720}, FitPolicy::FixedWidth);  // 1280 x 460.8
  director().setFrameSize({1280, 720});
  EXPECT_EQ(director().designToFrame().apply(Vec2{0, 0}), Vec2(0, 720 - 129.6f));
}

}  // namespace
