/*
 * Runs short scripts of user actions against a small scene and checks how they end. The fixture
 * builds the scene from a layout text and gives its nodes handlers whose effects a script can
 * observe, mostly through the label Count. One test plays a long script that must pass, the other
 * plays short ones that must fail with a certain message.
 */
#include "engine/walk/Walk.h"

#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/file/Files.h"
#include "engine/layout/Layout.h"
#include "engine/ui/Widgets.h"
#include "test/SceneFixture.h"

namespace {

class Walking : public SceneFixture {
 protected:
  Walking() {
    auto& root = scene->addChild(parseLayout(R"(Panel root 1280x720
  Button Open @100,100 100x50 "打开"
  Button Covered @640,360 100x50
  Button Broken @100,200 100x50
  Button Dull @300,200 100x50 enabled=false
  Label Slider @300,300 "named like a class"
  Slider Volume @400,400 100x20
  Panel Dots @800,60 300x40
    Label Dot @40,20 "one"
    Label Dot @120,20 "two"
  Panel Sea @1100,600 200x200 touch
  Label Count @100,300 "0"
  Label Far @-200,300 "x"
  TextField Name @100,400 200x50 "名字"
  Panel Window @640,360 400x300 touch
    Label Title "你好，玩家"
    Button Close @380,280 40x40)",
                                             "hall"));
    auto& window = root.child("Window");
    // Open shows the window only after a delay, so "expect Window" right after "tap Open" passes
    // only if the step waits.
    window.setVisible(false);
    root.child<Button>("Open").onClick = [&] {
      director().getRunningScene()->performWithDelay([&] { window.setVisible(true); }, 3);
    };
    root.child<Button>("Broken").onClick = [] { logError("broken thing"); };
    // Writes how long the touch lasted, with one decimal: "hold 1100 600 2.5" gives "2.5". The
    // start time is a member because it must survive from one handler to the other.
    root.child("Sea").setTouchListener(
        {.began = [&](auto&) { return touchedAt = steadySeconds(), TouchClaim::Yes; },
         .ended =
             [&](auto&) {
               root.child<Label>("Count").setText(textf("%.1f", steadySeconds() - touchedAt));
             }});
    window.child<Button>("Close").onClick = [&] { window.setVisible(false); };
    // Writes the horizontal movement as a whole number: a drag by 50 gives "50", a tap gives "0".
    window.setTouchListener({.ended = [&](auto& touch) {
      root.child<Label>("Count").setText(std::to_string(int(touch.movementSinceStart().x)));
    }});
  }

  double touchedAt = 0;

  std::string failureOf(const std::string& text) {
    Walk walk(text, "hall.walk", "pictures");
    // A custom step returns an empty string if it passes, otherwise the reason for its failure.
    walk.addStep("ask", [](auto& rest) { return rest == "yes" ? "" : "I said " + rest; });
    auto result = walk.run();
    EXPECT_EQ(result.passed, result.failure.empty());
    return result.failure;
  }
};

TEST_F(Walking, StepsControlTheProgram) {
  // Button#4 is Open, although Open comes first in the layout, so these numbers don't follow the
  // layout's order. "error broken" accepts the logged error, which would otherwise fail the walk.
  EXPECT_EQ(failureOf(R"(
# Through the window and out again
tap Open            # it takes a while
expect Window 你好*
drag Window 50 0
expect Count 50
tap Window 10 10
expect root/Count 0
tap Window/Button#1
gone Title
type Name 小明
expect Name 小明
tap Broken
error broken
ask yes
picture hall.png
expect Button#4 打开
expect Dots=one/Dot=two
expect Slider named*
expect Dot one      # side by side, the first is the first
expect Dot#2 two
hold 1100 600 2.5
expect Count 2.5
later 3600
film 0.5 0.25
background 400
)"),
            "");
  // A film of 0.5 with a picture every 0.25 must reach number 3 and go no further.
  for (const char* picture : {"hall", "film001", "film003"})
    EXPECT_TRUE(files().exists(textf("pictures/%s.png", picture))) << picture;
  EXPECT_FALSE(files().exists("pictures/film004.png"));
}

TEST_F(Walking, FailureNamesStepAndReason) {
  const std::pair<const char*, const char*> cases[] = {
      {"wait 1\ntap Nobody", "hall.walk:2: tap Nobody\nnot found: Nobody\n"},
      {"expect Count 1", "it displays another text: Count Label \"0\" @100,300"},
      {"gone Open", "still visible: Open Button"},
      {"tap Far", "not found: Far"},
      {"tap Dots=three", "not found: Dots=three"},
      {"tap Count", "no node accepts a touch there: Count"},
      {"tap Open\nexpect Window\ntap Covered", "covered by: Window Panel"},
      {"tap Dull", "disabled: Dull Button"},
      {"type Open abc", "not a text field: Open"},
      {"tap Broken\nexpect Open", "hall.walk:1: tap Broken\nIn the log:\nbroken thing\n"},
      {"tap Broken\nerror other", "no such error was logged"},
      {"ask no", "I said no"},
      {"dance", "unknown step"},
      {"gone root", "On screen:\n- Scene"},
  };
  // All rows use the same scene, so the window stays open after the row that opens it.
  for (auto& [text, failure] : cases) {
    const auto output = failureOf(text);
    EXPECT_NE(output.find(failure), output.npos) << text << "\n" << output;
  }
}

}  // namespace
