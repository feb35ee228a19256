// What each action does to a node, half way and at the end. Then the same for easing.
#include <cmath>

#include "engine/node/Actions.h"
#include "engine/ui/Widgets.h"
#include "test/SceneFixture.h"

namespace {

// Steps a scene in quarter-second frames and reads one property of a node half way through an
// action and at its end. Each table row pairs an action with a function that reads what it
// changes, so one loop serves moves, colours and visibility alike. The easing test needs no scene:
// it calls eased() directly and derives the out and in-out values from those of the in variant.
class ActionWays : public SceneFixture {
 protected:
  Ref<Node> node = Ref(&scene->addChild(make<Node>()));
};

TEST_F(ActionWays, ReachExpectedValuesHalfWayAndAtEnd) {
  struct Row {
    const char* name;
    Ref<Action> action;  // of one second, on a node at (10, 20)
    std::function<float(const Node&)> value;
    float middle, end;
  };
  const auto x = [](const Node& n) { return n.getPositionX(); };
  const auto y = [](const Node& n) { return n.getPositionY(); };
  const auto scaleX = [](const Node& n) { return n.getScaleX(); };
  const auto turned = [](const Node& n) { return n.getRotation(); };
  const auto opacity = [](const Node& n) { return float(n.getOpacity()); };
  const auto green = [](const Node& n) { return float(n.getColor().g); };
  const auto shown = [](const Node& n) { return float(n.isVisible()); };
  const auto flipped = [](const Node& n) { return float(n.isFlippedY()); };
  // All numbers start from (10, 20). The two moves run together, so half way y is 20 + 0.5 * (40 +
  // 60) = 70. The middle of the bezierTo curve is at y = (20 + 3 * 100 + 3 * 100 + 20) / 8 = 80.
  const std::vector<Row> rows{
      {"moveTo", moveTo(1, {50, 20}), x, 30, 50},
      {"two moves add up", together(moveBy(1, {0, 40}), moveBy(1, {0, 60})), y, 70, 120},
      {"jumpTo", jumpTo(1, {50, 20}, 80), y, 100, 20},
      {"bezierTo", bezierTo(1, {10, 100}, {50, 100}, {50, 20}), y, 80, 20},
      {"bezierBy", bezierBy(1, {0, 0}, {40, 0}, {40, 0}), x, 30, 50},
      {"scaleTo", scaleTo(1, 3, 1), scaleX, 2, 3},
      {"rotateBy", rotateBy(1, 720), turned, 360, 720},
      {"fadeOut", fadeOut(1), opacity, 128, 0},
      {"tintTo", tintTo(1, {255, 55, 0}), green, 155, 55},
      {"blink", blink(1, 2), shown, 0, 1},
      {"turnOver", turnOver(1, 90, -90), scaleX, std::sqrt(0.5f), 1},
      {"flipY", sequence(flipY(true), wait(0.75), flipY(false), wait(0.25)), flipped, 1, 0},
      {"place", sequence(place({7, 7}), hide(), wait(1), show()), x, 7, 7},
      {"beyond the end and back", ease(Ease::BackOut, moveBy(1, {100, 0})), x, 118.77f, 110},
  };
  for (auto& row : rows) {
    auto moving = make<Node>();
    moving->setPosition(10, 20);
    scene->addChild(moving).runAction(row.action);
    step(2, 0.25);
    EXPECT_NEAR(row.value(*moving), row.middle, 0.01) << row.name;
    step(2, 0.25);
    EXPECT_NEAR(row.value(*moving), row.end, 0.01) << row.name;
    // Reaching the value isn't enough: the action must also be over after these four frames.
    EXPECT_EQ(moving->actionCount(), 0u) << row.name;
  }
  auto& bar = scene->addChild(make<RadialProgress>());
  bar.setPercent(20);
  bar.runAction(progressTo(1, 80));
  step(1, 0.5);
  EXPECT_NEAR(bar.getPercent(), 50, 0.01);
}

TEST(Ease, HasExpectedValuesInAllVariants) {
  struct Row {
    Ease in;                // the values for out and in-out follow it in the enum
    float quarter, middle;  // the results at a quarter and half of the time
    // Rows without a rate pass 0, and In must then give the square: 0.25 * 0.25 = 0.0625. With 3
    // it gives the cube, 0.015625.
    float rate = 0;
  };
  const Row rows[]{
      {Ease::In, 0.0625f, 0.25f},
      {Ease::In, 0.015625f, 0.125f, 3},
      {Ease::ExponentialIn, 0.0055f, 0.03125f},
      {Ease::SineIn, 0.0761f, 0.2929f},
      {Ease::QuadraticIn, 0.0625f, 0.25f},
      {Ease::ElasticIn, -0.0055f, -0.0156f},
      {Ease::BackIn, -0.0641f, -0.0877f},
      {Ease::BounceIn, 0.0273f, 0.2344f},
  };
  for (auto& [in, quarter, middle, rate] : rows) {
    const auto easedAt = [&, rate = rate](int variant, float progress) {
      return eased(Ease(int(in) + variant), progress, rate);
    };
    SCOPED_TRACE(int(in));
    for (int variant = 0; variant < 3; ++variant) {
      // The ends are compared exactly, even for curves that leave the range from 0 to 1 on their
      // way.
      EXPECT_EQ(easedAt(variant, 0), 0);
      EXPECT_EQ(easedAt(variant, 1), 1);
    }
    EXPECT_NEAR(easedAt(0, 0.25f), quarter, 1e-3);
    EXPECT_NEAR(easedAt(0, 0.5f), middle, 1e-3);
    EXPECT_NEAR(easedAt(1, 0.75f), 1 - quarter, 1e-3)
        << "The out variant must be the in variant backwards.";
    // In-out squeezes the in curve into the first half of the time and of the height. With rate 3
    // that is 0.125 / 2 = 0.0625 at a quarter, and 1 - 0.0625 = 0.9375 at three quarters.
    EXPECT_NEAR(easedAt(2, 0.25f), middle / 2, 1e-3) << "The in-out variant must be half of each.";
    EXPECT_NEAR(easedAt(2, 0.75f), 1 - middle / 2, 1e-3);
  }
}

}  // namespace
