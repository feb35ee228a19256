/*
 * Shows what moves: actions, easing curves, frame animations, a skeleton, particles and a streak.
 * The pages for actions and eases are made from tables, samples() and kEases, and addBox gives
 * each entry a named box in a grid, so a new entry needs only a line in its table. The page for
 * animations uses boxes from the layout instead. Everything repeats without end, except the chest,
 * which is told to play once here.
 */
#include <cmath>

#include "engine/core/Text.h"
#include "engine/layout/Skeleton.h"
#include "engine/node/Actions.h"
#include "engine/node/Animation.h"
#include "engine/node/MotionStreak.h"
#include "engine/node/Particles.h"
#include "engine/ui/Widgets.h"
#include "test/gallery/Gallery.h"

namespace {

// Adds a box with a name below it, at the next free position of the page.
Node& addBox(Node& page, int number, int columns, Size size, const std::string& name) {
  auto& box = page.addChild(make<Panel>(size), 0, name);
  box.setAnchorPoint({0, 1});
  // The columns are spread so that the last box ends at the right edge. With a page 1240 wide,
  // boxes 190 wide and 6 columns, the step is 1050 / 5 = 210. There must be at least two columns,
  // or this divides by zero.
  const float step = (page.getContentSize().width - size.width) / float(columns - 1);
  // Box 7 of a grid with 6 columns is in column 1 of row 1, both counted from 0. The anchor is the
  // upper left corner, and the extra 26 between rows leaves space for the name.
  box.setPosition(float(number % columns) * step,
                  page.getContentSize().height - float(number / columns) * (size.height + 26));
  static_cast<Panel&>(box).setBackground("common/bg_row.png", {20, 20, 60, 40});
  auto& label = box.addChild(make<Label>(name, 16.f));
  label.setPosition(size.width / 2, -12);
  return box;
}

struct Sample {
  const char* name;
  Ref<Action> action;
};

// Each lasts a second and starts at the left of its box.
std::vector<Sample> samples() {
  // Combined actions keep to the second too: repeat makes 5 rounds of 0.1 + 0.1, and speed plays
  // two seconds at double rate. The 18 entries make three rows of six.
  return {
      {"moveTo", moveTo(1, {140, 50})},
      {"moveBy", moveBy(1, {100, 20})},
      {"jumpTo", jumpTo(1, {140, 30}, 40, 2)},
      {"bezierTo", bezierTo(1, {40, 110}, {140, 110}, {140, 30})},
      {"scaleTo", scaleTo(1, 0.7f)},
      {"scaleTo x", scaleTo(1, 0.7f, 0.25f)},
      {"rotateBy", rotateBy(1, 360)},
      {"fadeOut", fadeOut(1)},
      {"tintTo", tintTo(1, {60, 120, 255})},
      {"blink", blink(1, 4)},
      {"turnOver", turnOver(1, 0, 180)},
      {"flipX", sequence(wait(0.3), flipX(true), wait(0.7))},
      {"spawn", together(moveBy(1, {100, 0}), rotateBy(1, 360))},
      {"sequence", sequence(moveBy(0.5, {50, 30}), moveBy(0.5, {50, -30}))},
      {"repeat", repeat(sequence(moveBy(0.1, {20, 0}), moveBy(0.1, {0, 6})), 5)},
      {"speed", speed(moveBy(2, {100, 0}), 2)},
      {"place", sequence(place({140, 50}), wait(1))},
      {"hide, show", sequence(wait(0.4), hide(), wait(0.3), show(), wait(0.3))},
  };
}

// The order is that of the boxes. Each family has three entries, and seven boxes fit in a row, so
// the families run on from one row to the next.
const std::vector<std::pair<const char*, Ease>> kEases{
    {"In", Ease::In},
    {"Out", Ease::Out},
    {"InOut", Ease::InOut},
    {"ExponentialIn", Ease::ExponentialIn},
    {"ExponentialOut", Ease::ExponentialOut},
    {"ExponentialInOut", Ease::ExponentialInOut},
    {"SineIn", Ease::SineIn},
    {"SineOut", Ease::SineOut},
    {"SineInOut", Ease::SineInOut},
    {"QuadraticIn", Ease::QuadraticIn},
    {"QuadraticOut", Ease::QuadraticOut},
    {"QuadraticInOut", Ease::QuadraticInOut},
    {"ElasticIn", Ease::ElasticIn},
    {"ElasticOut", Ease::ElasticOut},
    {"ElasticInOut", Ease::ElasticInOut},
    {"BackIn", Ease::BackIn},
    {"BackOut", Ease::BackOut},
    {"BackInOut", Ease::BackInOut},
    {"BounceIn", Ease::BounceIn},
    {"BounceOut", Ease::BounceOut},
    {"BounceInOut", Ease::BounceInOut},
};

}  // namespace

// Repeats each action from the start, where a transparent copy stays.
void fillActions(Node& page) {
  for (int i = 0; auto& [name, action] : samples()) {
    auto& box = addBox(page, i++, 6, {190, 150}, name);
    auto start = make<Sprite>("fish_1.png");
    start->setPosition(45, 60);
    start->setScale(0.45f);
    start->setOpacity(70);
    box.addChild(start);
    // A round takes 1.5 seconds, so the result of the action stays for about half a second. The
    // old copy is removed first, because it is found by the name that the new one gets too. A
    // fresh clone undoes what the action changed, such as scale, colour or visibility. The handler
    // holds its own reference to the action, as the list of samples is gone after the loop.
    box.runAction(repeatForever(sequence(call([&box, start, action = action] {
                                           if (auto* previous = box.findChild("moving"))
                                             previous->removeFromParent();
                                           auto& moving = box.addChild(start->clone(), 0, "moving");
                                           moving.setOpacity(255);
                                           moving.runAction(action);
                                         }),
                                         wait(1.5))));
  }
}

// Draws each curve over time, and a coin that moves along it.
void fillEases(Node& page) {
  for (int i = 0; auto& [name, kind] : kEases) {
    const Size size{150, 150};
    auto& box = addBox(page, i++, 7, size, name);
    // Maps time 0 to 1 to x from 25 to 125, and value 0 to 1 to y from 35 to 115. A value above 1,
    // as in the Back curves, lands higher: 1.1 gives 123.
    auto point = [](float time, float value) { return Vec2{25 + time * 100, 35 + value * 80}; };
    // 51 dots, so that both ends of the curve are drawn.
    for (int step = 0; step <= 50; ++step) {
      const float time = float(step) / 50;
      auto& dot = box.addChild(make<Panel>(Size{3, 3}));
      static_cast<Panel&>(dot).setFill({255, 215, 94});
      dot.setPosition(point(time, eased(kind, time)));
    }
    auto& coin = box.addChild(make<Sprite>("coin.png"));
    coin.setScale(0.25f);
    // Time 1.12 is x = 137, just right of the curve. The coin keeps this x and moves only up, at
    // the pace that the curve describes.
    coin.setPosition(point(1.12f, 0));
    coin.runAction(repeatForever(
        sequence(ease(kind, moveTo(1, point(1.12f, 1))), wait(0.5), place(point(1.12f, 0)))));
  }
}

void fillAnimations(Node& page) {
  page.child("Box_frames/Image_fish")
      .runAction(repeatForever(animate(make<Animation>("fish_%d.png", 1, 4, 0.12))));

  auto& chest = page.child("Box_skeleton").addChild(make<Skeleton>("chest"));
  chest.setPosition(190, 70);
  // Attached before play, so that no event of the animation can be missed.
  chest.on(Skeleton::Event::Custom, [](auto& event) { showEvent(event); });
  chest.play("open");
  auto& sparks = page.child("Box_sparks");
  // A new burst starts every 0.6 seconds, and each removes itself when done, so they don't pile
  // up.
  sparks.runAction(repeatForever(sequence(call([&sparks] {
                                            auto& burst = sparks.addChild(make<Particles>("burst"));
                                            burst.setPosition(190, 125);
                                            burst.setRemovedWhenDone(true);
                                          }),
                                          wait(0.6))));

  auto& box = page.child("Box_streak");
  auto& streak = box.addChild(make<MotionStreak>("light.png", 40.f, 0.8));
  auto& coin = box.addChild(make<Sprite>("coin.png"));
  coin.setScale(0.6f);
  // Time runs at 4 radians per second, so a loop takes about 1.57 seconds. The height swings twice
  // while the width swings once, which draws a figure of eight around (190, 125). The streak is
  // moved after the coin, so that it follows without lagging a frame.
  box.scheduleUpdate([&streak, &coin, time = 0.0](double seconds) mutable {
    time += seconds * 4;
    coin.setPosition(190 + 120 * float(std::cos(time)), 125 + 70 * float(std::sin(2 * time)));
    streak.setPosition(coin.getPosition());
  });
}
