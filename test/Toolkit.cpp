// The widgets for games that build their screens in code, see module/sdk/ui.
#include "engine/file/UserDefault.h"
#include "engine/node/Actions.h"
#include "module/sdk/ui/VQButton.h"
#include "module/sdk/ui/VQDialog.h"
#include "module/sdk/ui/VQHtmlView.h"
#include "module/sdk/ui/VQImage.h"
#include "module/sdk/ui/VQRadioGroup.h"
#include "module/sdk/ui/VQScrollView.h"
#include "module/sdk/ui/VQToast.h"
#include "test/WidgetFixture.h"

// Clicks and other callbacks add words to eventLog. takeEventLog() returns and empties it, so each
// check sees what happened since the last one.
class Toolkit : public WidgetFixture {
 protected:
  Ref<VQButton> button(std::string_view name) {
    auto button = make<VQButton>(VQButton::Params{.viewSize = {100, 50}, .text = name});
    // The listener keeps a view of the name, not a copy, so the name must outlive the button. The
    // literals passed by the tests do.
    button->setOnClickListener([this, name] { eventLog += std::string(name) + " "; });
    return button;
  }
};

TEST_F(Toolkit, ButtonClicksOnlyIfFingerStaysAndItIsEnabled) {
  // Both buttons lie in the same place. A touch that slipped through the upper one would log
  // "under".
  scene->addChild(button("under"));
  auto& top = scene->addChild(button("top"));
  using State = VQView::State;

  touchDown({50, 25});
  EXPECT_EQ(top.getState(), State::Highlight);
  touchUp({50, 25});
  EXPECT_EQ(takeEventLog(), "top ");
  EXPECT_EQ(top.getState(), State::Normal);

  touchDown({50, 25});  // the finger leaves the button and comes back
  touchMove({50, 90});
  EXPECT_EQ(top.getState(), State::Normal);
  // Coming back doesn't arm the button again: y = 90 was outside its height of 50, and that ended
  // the click for this touch.
  touchMove({50, 25});
  touchUp({50, 25});
  EXPECT_EQ(takeEventLog(), "");

  touchDown({50, 25});  // the button is hidden during the touch
  top.setVisible(false);
  touchUp({50, 25});
  top.setVisible(true);
  EXPECT_EQ(takeEventLog(), "");

  touchDown({50, 25});  // the button is disabled during the touch
  // Enabling it again before the finger lifts must not bring the click back.
  top.setEnable(false);
  top.setEnable(true);
  touchUp({50, 25});
  EXPECT_EQ(takeEventLog(), "");

  top.setEnable(false);
  tap({50, 25});
  EXPECT_EQ(takeEventLog(), "") << "A disabled button must take the touch and do nothing.";
  EXPECT_EQ(top.getState(), State::Disable);
}

TEST_F(Toolkit, ViewHasWholePositionsUnlessItMoves) {
  auto view = make<VQView>();
  // Positions are rounded to the nearest whole number, and halves go up: 10.5 becomes 11 and -0.5
  // becomes 0, not -1.
  view->setPosition(10.5f, 3.49f);
  EXPECT_EQ(view->getPosition(), Vec2(11, 3));
  view->setPosition({-0.5f, 2});
  EXPECT_EQ(view->getPosition(), Vec2(0, 2));
  // This setter keeps the fractions, which smooth movement needs.
  view->setRealPosition({10.5f, 3.49f});
  EXPECT_EQ(view->getPosition(), Vec2(10.5f, 3.49f));
}

TEST_F(Toolkit, GroupArrangesItsViews) {
  auto group = make<VQViewGroup>(Size{200, 100});
  auto add = [&](std::string_view name, Size size, VQLayoutParams params) -> VQView& {
    auto& view = group->addView(make<VQView>(size));
    view.setName(name);
    view.setLayoutParams(std::move(params));
    return view;
  };
  auto& first = add("first", {60, 40}, {});
  auto& second = add("second", {60, 20}, {.marginLeft = 5});
  auto& third = add("third", {60, 30}, {.x = VQEdge::Center});

  // The y axis points up and the views are stacked from the top: 100 - 40 = 60, then 60 - 20 = 40,
  // then 40 - 30 = 10. The third is centered at (200 - 60) / 2 = 70.
  group->setLayout(VQLayout::LinearVertical);
  EXPECT_EQ(first.getPosition(), Vec2(0, 60));
  EXPECT_EQ(second.getPosition(), Vec2(5, 40));
  EXPECT_EQ(third.getPosition(), Vec2(70, 10));
  // A new size arranges the group again without another call: the first view is 10 higher, so the
  // third moves from 10 down to 0.
  first.setContentSize({60, 50});
  EXPECT_EQ(third.getPosition(), Vec2(70, 0));

  // A hidden view takes no room, so the third follows the first directly at x = 60. Its top
  // touches the top of the group: 100 - 30 = 70.
  second.setVisible(false);
  group->setLayout(VQLayout::LinearHorizontal);
  EXPECT_EQ(third.getPosition(), Vec2(60, 70));

  // Start is the left or the bottom, End the right or the top: 200 - 60 - 3 = 137 and 0 + 4 = 4.
  // With relativeToName, the edges are those of the named view. "first" is now 60 by 50 at (0,
  // 50), so After gives 0 + 60 + 2 = 62, Before gives 50 - 30 = 20, and Center gives x = 0 instead
  // of the group's 70.
  const struct {
    VQLayoutParams params;
    Vec2 expected;
  } cases[] = {
      {{.x = VQEdge::End, .y = VQEdge::Start, .marginRight = 3, .marginBottom = 4}, {137, 4}},
      {{.x = VQEdge::Center, .y = VQEdge::Center}, {70, 35}},
      {{.x = VQEdge::After, .y = VQEdge::End, .relativeToName = "first", .marginLeft = 2},
       {62, 70}},
      {{.x = VQEdge::Center, .y = VQEdge::Before, .relativeToName = "first"}, {0, 20}},
  };
  group->setLayout(VQLayout::Relative);
  for (auto& [params, expected] : cases) {
    third.setLayoutParams(params);
    EXPECT_EQ(third.getPosition(), expected);
  }
}

TEST_F(Toolkit, DialogBlocksScreenUntilItIsClosed) {
  scene->addChild(button("under"));
  auto open = [&](VQDialogBase::Params params, int z) {
    // The number in the log is the z order, which tells the dialogs apart.
    params.onDismissListener = [this, z] { eventLog += "closed" + std::to_string(z) + " "; };
    auto dialog = make<VQDialogBase>(params);
    dialog->show(*scene, z);
    return dialog;
  };
  auto lower = open({.backKey = true}, 1), upper = open({.backKey = true}, 2);
  // Without this, the tap below would close the dialog. With it, the dialog still has to swallow
  // the tap, so that "under" isn't clicked.
  lower->setCanceledOnTouchOutside(false);
  director().handleKey(Key::Back);
  EXPECT_EQ(takeEventLog(), "closed2 ");
  tap({50, 25});
  EXPECT_EQ(takeEventLog(), "");
  lower->dismiss();
  // Dismissing twice must call the listener once.
  lower->dismiss();
  EXPECT_EQ(takeEventLog(), "closed1 ");

  // A removed dialog gets no keys. One that the back key doesn't close still takes this key.
  open({.backKey = true, .backKeyClose = false}, 3);
  // Removing a dialog from its parent is no dismissal, so "closed4" must not appear in the log.
  open({.backKey = true}, 4)->removeFromParent();
  director().handleKey(Key::Back);
  EXPECT_EQ(takeEventLog(), "");
  // This tap closes dialog 3, as a touch outside does by default, but is used up by that. The next
  // one reaches the button.
  tap({50, 25});
  EXPECT_EQ(takeEventLog(), "closed3 ");
  tap({50, 25});
  EXPECT_EQ(takeEventLog(), "under ");
}

TEST_F(Toolkit, ToastsAppearInTurnAndEndWithTheirScene) {
  VQToast toasts;
  // Also checks that no two toasts are on the screen together. The scene has no other children, so
  // its first child is the toast.
  auto shown = [&] {
    EXPECT_EQ(scene->getChildren().size(), 1u);
    return scene->getChildren().front()->child<Label>("").getText();
  };
  for (auto* text : {"one", "two", "three"}) toasts.show(text);
  step(4);
  EXPECT_EQ(shown(), "one");
  step(21);
  EXPECT_EQ(shown(), "two");

  // "three" is still waiting at this point and must be dropped with the old scene, not appear in
  // the new one.
  director().replaceScene(make<Scene>());
  step(5);
  EXPECT_TRUE(director().getRunningScene()->getChildren().empty());
  director().replaceScene(make<Scene>());
  // The order matters: the text comes after replaceScene() but before any step, so it must survive
  // the change of scenes.
  toasts.show("four");  // by a screen that is still opening
  step(5);
  EXPECT_EQ(director().getRunningScene()->getChildren().size(), 1u);

  // A long text also fits on a screen in portrait.
  director().setDesignResolution({720, 1280}, FitPolicy::ShowAll);
  // The new scene is made after the change of resolution. The toast may take at most 600 of the
  // 720 units of width.
  director().replaceScene(make<Scene>());
  toasts.show("网络连接已断开，请检查网络后重新登录，您在房间里的金币和道具不会丢失");
  step(5);
  EXPECT_LE(director().getRunningScene()->getChildren().front()->getContentSize().width, 600);
}

TEST_F(Toolkit, CheckBoxesAndRadioButtonsReportChanges) {
  const VQCheckBox::Params params{
      .images = {.on = "on.png", .off = "off.png"}, .label = {.text = "不再提示"}, .on = true};
  auto& box = scene->addChild(make<VQCheckBox>(params));
  box.setOnCheckedChangeListener([&] { eventLog += box.isSelected() ? "on " : "off "; });
  // With .on = true the box describes itself as "on", yet isSelected() starts as false. That is
  // why the first tap reports "on" and the second "off".
  EXPECT_EQ(box.describeSelf(), "on");
  EXPECT_FALSE(box.isSelected());
  tap({10, 10});
  tap({10, 10});
  EXPECT_EQ(takeEventLog(), "on off ");

  auto& group = scene->addChild(make<VQRadioGroup>());
  for (int id : {1, 2, 3}) {
    auto& radio = group.addBox(make<VQCheckBox>(params), id);
    // The boxes stand at y = 200, 400 and 600, so a tap at 610 hits the one with id 3.
    radio.setPosition(0, 200.f * float(id));
  }
  group.setOnCheckedChangeListener([&](int id) { eventLog += std::to_string(id) + " "; });
  // Checking from code doesn't call the listener, so no "2" is logged. Tapping a box that is
  // already checked does call it, hence "3" twice.
  group.check(2);
  tap({10, 610});
  tap({10, 610});
  EXPECT_EQ(takeEventLog(), "3 3 ");
  EXPECT_EQ(group.getCheckedView()->getTag(), 3);
  // No box has the id 0, and passing it clears the choice.
  group.check(0);
  EXPECT_EQ(group.getCheckedView(), nullptr);
}

TEST_F(Toolkit, ContentScrollsWithoutClicks) {
  auto& view = add(make<VQScrollView>(), {0, 0, 300, 200});
  auto content = make<VQViewGroup>(Size{300, 600});
  auto& first = content->addView(button("first"));
  // The button ends at the top of the content, 550 + 50 = 600. The window is 200 high and starts
  // at the top, so the content is shifted by 200 - 600 = -400 and the button appears at 150.
  first.setPosition(0, 550);
  view.setContentView(content);
  EXPECT_EQ(view.convertToNodeSpace(first.convertToWorldSpace({})), Vec2(0, 150));

  tap({50, 175});
  EXPECT_EQ(takeEventLog(), "first ");
  // This drag starts on the button, which must not count it as a click. The empty log at the end
  // proves that.
  drag({50, 175}, {0, -60}, false);
  step(1, 0.02);
  EXPECT_LT(first.convertToWorldSpace({}).y, 150);  // pulled beyond its end
  finishScrolling();
  EXPECT_EQ(first.convertToWorldSpace({}).y, 150);
  // The drag alone would bring the button to 150 + 100 = 250, so a value above 270 needs the
  // movement that follows the release.
  drag({50, 20}, {0, 100}, false);
  finishScrolling();
  EXPECT_GT(first.convertToWorldSpace({}).y, 270);  // scrolled further than it was dragged
  EXPECT_EQ(takeEventLog(), "");
}

TEST_F(Toolkit, TextsAndPicturesHaveExpectedSizes) {
  // A character is 24 wide, as 48 for two shows below, so twelve need 288. With viewSize the text
  // stays on one line, however high the view is. With maxWidth it wraps, and a shorter text keeps
  // its own width.
  auto fixed =
      make<VQLabel>(VQLabel::Params{.text = "恭喜发财恭喜发财恭喜发财", .viewSize = {150, 30}});
  EXPECT_EQ(fixed->getContentSize(), Size(150, 30));
  EXPECT_EQ(fixed->lineCount(), 1);
  auto high =
      make<VQLabel>(VQLabel::Params{.text = "恭喜发财恭喜发财恭喜发财", .viewSize = {150, 90}});
  EXPECT_EQ(high->lineCount(), 1);
  auto wide = make<VQLabel>(VQLabel::Params{.text = "恭喜发财恭喜发财", .maxWidth = 100});
  EXPECT_EQ(wide->lineCount(), 2);
  auto narrow = make<VQLabel>(VQLabel::Params{.text = "恭喜", .maxWidth = 100});
  EXPECT_EQ(narrow->getContentSize().width, 48);

  auto image = make<VQImage>("coin.png");
  const Size ownSize = image->getContentSize();
  image->setScale9("bar.png", {885, 300});
  EXPECT_EQ(image->getContentSize(), Size(885, 300));
  // The picture is centered in its view at 885 / 2 = 442.5, without rounding.
  EXPECT_EQ(image->getImage().getPosition(), Vec2(442.5f, 150));
  image->setImage("coin.png");
  EXPECT_EQ(image->getContentSize(), ownSize);

  // The end of a paragraph makes a line break, while the line break and tab between the paragraphs
  // add nothing.
  const VQHtmlView html(
      {300, 200},
      "<html><body><p>一<font style=\"font-size:1e9px;color:#ff0000\">二</font></p>"
      "\n\t<p>三</p></body></html>");
  const auto text = html.innerNode().getChildren().front();
  EXPECT_EQ(text->describeSelf(), "一二\n三\n");
  EXPECT_LT(text->getContentSize().height, 200)
      << "The size must be limited: such a text may be the name of a player.";
}

TEST_F(Toolkit, DialogButtonsCallTheirFunctions) {
  const std::vector<VQDialog::Button> buttons{{"是", [this] { eventLog += "yes "; }},
                                              {"否", [this] { eventLog += "no "; }}};
  // The taps land at x = 340 and x = 660: the first button is on the left. A button closes its
  // dialog, so each pass needs a new one.
  for (const float side : {-300.f, 20.f}) {
    const auto dialog = make<VQDialog>("提示", "确定吗？", buttons);
    dialog->show(*scene);
    tap({640, 360});  // the text
    EXPECT_TRUE(dialog->isShowing());
    tap({640 + side, 330});
    EXPECT_FALSE(dialog->isShowing());
  }
  EXPECT_EQ(takeEventLog(), "yes no ");
}
