/*
 * Plays simulated fingers on buttons, a check box and a slider, and compares the callbacks that
 * follow, in their order. The controls' callbacks append words to eventLog, and slide() plays one
 * whole touch and returns the words it caused, so an expectation is a plain string. Where a touch
 * has to stay unfinished, the test calls touchDown() itself and ends the touch with
 * cancelTouches().
 */
#include "test/WidgetFixture.h"

namespace {

class WidgetTouches : public WidgetFixture {
 protected:
  template <class T>
  T& listen(T& control) {
    control.onPress = [this] { eventLog += "press "; };
    control.onRelease = [this] { eventLog += "release "; };
    control.onCancel = [this] { eventLog += "cancel "; };
    control.onClick = [this] { eventLog += "click "; };
    return control;
  }
  // Each entry of the path is an offset from {50, 50}, not a step from the entry before. Taking
  // the log also empties it, so a result holds the events of one touch.
  std::string slide(std::vector<Vec2> path) {
    advanceClocks(0.4);  // so that it doesn't count as the second tap of a double tap
    touchDown({50, 50});
    for (auto by : path) touchMove(Vec2{50, 50} + by);
    touchUp(path.empty() ? Vec2{50, 50} : Vec2{50, 50} + path.back());
    return takeEventLog();
  }
};

// In a list, a move of 10 along one axis cancels the click, but {9, -9} does not, although it is
// 12.7 long: the axes count separately. The place of lifting decides, so a finger that returns to
// its start still clicks.
TEST_F(WidgetTouches, AreClicksIfFingerIsLiftedInside) {
  const struct {
    std::vector<Vec2> path;
    const char *alone, *inList;
  } cases[] = {
      {{}, "press release click ", "press release click "},
      {{{9, -9}}, "press release click ", "press release click "},
      {{{10, 0}}, "press release click ", "press cancel "},
      {{{0, 30}}, "press release click ", "press cancel "},
      {{{0, 60}}, "press cancel ", "press cancel "},
      {{{0, 60}, {0, 0}}, "press release click ", "press release click "},
  };
  auto& list = add(make<ListView>(), {0, 0, 100, 100});
  for (bool inList : {false, true}) {
    auto button = make<Button>();
    button->setContentSize({100, 100});
    button->setPosition(50, 50);
    inList ? list.push(button) : scene->addChild(button);
    listen(*button);
    for (auto& row : cases)
      EXPECT_EQ(slide(row.path), inList ? row.inList : row.alone)
          << "in a list: " << inList << ", case " << &row - cases;
    button->removeFromParent();
  }

  auto& plain = add(makeNode(0, 0), {0, 0, 100, 100});
  onTap(plain, [this] { eventLog += "tap "; });
  EXPECT_EQ(slide({{30, 30}}), "tap ");
  EXPECT_EQ(slide({{60, 60}}), "");
}

TEST_F(WidgetTouches, DependOnThreeSwitches) {
  auto& below = listen(add(make<Button>(), {0, 0, 100, 100}));
  below.onPress = [this] { eventLog += "below "; };
  // Only a press is left to log, so "below " proves that the touch went through the upper button.
  below.onRelease = below.onClick = nullptr;
  auto& button = listen(add(make<Button>(), {0, 0, 100, 100}));

  button.setBright(false);
  EXPECT_EQ(slide({}), "press release click ");
  button.setEnabled(false);
  EXPECT_EQ(slide({}), "") << "A disabled button must take the touch and do nothing.";
  button.click();
  EXPECT_EQ(takeEventLog(), "");
  button.setTouchEnabled(false);
  EXPECT_EQ(slide({}), "below ");

  button.setTouchEnabled(true);
  button.setEnabled(true);
  button.setActsWhenPressed(true);
  EXPECT_EQ(slide({}), "press click release ");
  // The handler replaces the logging one, so "press " is missing from the result. Click must not
  // follow, although the button still acts when pressed.
  button.onPress = [&] { button.setEnabled(false); };
  EXPECT_EQ(slide({}), "cancel ") << "The button was disabled during the touch.";
  button.setEnabled(true);
  button.setActsWhenPressed(false);
  button.onPress = [&] { button.setVisible(false); };
  EXPECT_EQ(slide({}), "cancel ")
      << "The button was hidden during the touch: neither it nor the button below may be clicked.";
}

TEST_F(WidgetTouches, MayRemoveTheControl) {
  auto& button = listen(add(make<Button>(), {0, 0, 100, 100}));
  button.onRelease = [&] {
    eventLog += "gone ";
    button.removeFromParent();
  };
  button.onClick = [&] {
    eventLog += "click ";
    button.onClick = nullptr;
  };
  EXPECT_EQ(slide({}), "press gone click ");

  listen(add(make<Button>(), {0, 0, 100, 100}));
  advanceClocks(0.4);
  touchDown({50, 50});
  touchDown({60, 60}, 1);
  touchUp({60, 60}, 1);
  EXPECT_EQ(takeEventLog(), "press ") << "A second finger must be ignored.";
  director().cancelTouches();
  EXPECT_EQ(takeEventLog(), "cancel ");
}

TEST_F(WidgetTouches, ToggleACheckBox) {
  auto& box = add(make<CheckBox>(), {0, 0, 100, 100});
  box.onChange = [this](bool on) { eventLog += on ? "on " : "off "; };
  box.setSelected(true);
  // slide() empties the log before its result is appended, so eventLog gathers the words of all
  // three touches. The middle one ends outside the box and adds nothing.
  for (auto& path : std::vector<std::vector<Vec2>>{{}, {{200, 0}}, {}}) eventLog += slide(path);
  EXPECT_EQ(takeEventLog(), "off on ");
}

TEST_F(WidgetTouches, MoveASlider) {
  auto& list = add(make<ScrollView>(), {0, 0, 200, 100});
  list.setMinInnerSize({200, 500});
  auto& slider = add(make<Slider>(), {0, 400, 200, 100}, &list.innerNode());
  // The slider is 200 wide, so the finger at x = 50, 100 and 150 gives 25, 50 and 75, and x = 550
  // is limited to 100. The 60 set here must not shift the next value, which follows the finger.
  slider.onChange = [&](float percent) {
    eventLog += textf("%g ", percent);
    slider.setPercent(60);
  };
  EXPECT_EQ(slide({{50, 0}, {100, 40}, {500, 40}}), "25 50 75 100 ")
      << "A value that the program sets must not be reported.";
  EXPECT_EQ(list.getPercent(), 0) << "The slider must keep the touch.";
  slider.setEnabled(false);
  EXPECT_EQ(slide({{50, 0}}), "");
  slider.setPercent(0.f / 0.f);
  EXPECT_EQ(slider.getPercent(), 0);
}

TEST_F(WidgetTouches, AreNotCopiedWithTheControl) {
  auto& button = listen(add(make<Button>(), {0, 0, 100, 100}));
  button.setText("领取");
  button.addChild(make<Label>("icon"), -1, "icon");
  button.setTouchListener({});
  touchDown({50, 50});
  // Keeps the original alive after its removal, since its text is changed below to prove that the
  // copy has its own.
  Ref<Node> original(&button);
  auto copy = button.clone();
  auto& copiedButton = dynamic_cast<Button&>(*copy);
  button.removeFromParent();
  director().cancelTouches();
  takeEventLog();

  scene->addChild(copy);
  EXPECT_EQ(copiedButton.getText(), "领取");
  EXPECT_EQ(copiedButton.caption().getPosition(), (Vec2{50, 50}));
  EXPECT_EQ(copiedButton.child<Label>("icon").getText(), "icon");
  EXPECT_FALSE(copiedButton.isPressed());
  button.setText("已领取");
  EXPECT_EQ(copiedButton.getText(), "领取");
  EXPECT_EQ(slide({}), "") << "The copy must have no listeners.";
  listen(copiedButton);
  EXPECT_EQ(slide({}), "press release click ");
}

}  // namespace
