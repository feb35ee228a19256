/*
 * Tests lists that scroll and page views that turn, using simulated fingers and clocks. The
 * helpers turn positions and events into short texts, so that one comparison covers order, layout
 * and the sequence of events. A test acts on the widget, lets the clock run until movement has
 * ended, and then takes the collected event log, which empties it for the next check. The page
 * tests build on the same fixture as the list tests.
 */
#include "test/WidgetFixture.h"

namespace {

class WidgetLists : public WidgetFixture {
 protected:
  // 10 rows of 100 x 50 in a view of 100 x 200: 300 points to scroll.
  ListView& list(int rows = 10) {
    auto& listView = add(make<ListView>(), {0, 0, 100, 200});
    for (int i = 0; i < rows; ++i) listView.push(makeNode(100, 50, std::to_string(i)));
    return listView;
  }
  // Gives name@offset for each row. Since y grows upwards, a vertical offset is measured from the
  // top of the inner area: with a margin of 10, the row after one of height 50 is at 60.
  std::string rows(const ListView& list) {
    std::string text;
    for (size_t i = 0; i < list.count(); ++i) {
      auto box = list.row(i).getBoundingBox();
      auto top = list.getInnerSize().height - box.top();
      text += textf("%s@%g ", list.row(i).getName().c_str(),
                    list.getDirection() == ScrollView::Direction::Horizontal ? box.x : top);
    }
    return text;
  }
  // The names are indexed by the event's number, so their order must match ScrollEvent. Successive
  // moves are merged into one "~", which keeps the log independent of the number of frames.
  void logScrolling(ScrollView& view) {
    view.onScroll = [this](ScrollView::ScrollEvent event) {
      const char* names[] = {"~", "start ", "end ", "stop "};
      std::string name = names[int(event)];
      if (name != "~" || eventLog.empty() || eventLog.back() != '~') eventLog += name;
    };
  }
};

TEST_F(WidgetLists, KeepRowsInOrder) {
  auto& list = this->list(3);
  list.setMargin(10);
  EXPECT_EQ(rows(list), "0@0 1@60 2@120 ");
  list.insert(makeNode(100, 20, "a"), 1);
  list.insert(makeNode(100, 20, "b"), 0);
  list.insert(makeNode(100, 20, "c"), 2);
  list.push(makeNode(100, 20, "d"));
  // Each index applies to the list as it is at that moment: a goes to 1, b to 0, then c to 2,
  // which puts c between 0 and a. Offsets add height and margin: b takes 20 + 10, so 0 is at 30,
  // and c at 30 + 50 + 10 = 90.
  EXPECT_EQ(rows(list), "b@0 0@30 c@90 a@120 1@150 2@210 d@270 ");
  list.remove(1);
  // The row is removed without the list being called. The next row(0) must already be c, which
  // then grows to 100 and moves a to 110.
  list.row(0).removeFromParent();
  list.row(0).setContentSize({100, 100});
  step();
  EXPECT_EQ(rows(list), "c@0 a@110 1@140 2@200 d@260 ") << "The list must notice these changes.";
  list.setDirection(ScrollView::Direction::Horizontal);
  EXPECT_EQ(rows(list), "c@0 a@110 1@220 2@330 d@440 ");
  // Five rows of width 100 and four margins of 10 make 540. An empty list, below, falls back to
  // the size of its view.
  EXPECT_EQ(list.getInnerSize(), (Size{540, 200}));
  list.clear();
  EXPECT_EQ(list.getInnerSize(), (Size{100, 200}));
  EXPECT_THROW(list.row(0), ProgramError);
  list.push(makeNode(100, 20, "e"));
  // The cast calls the function of the base class, which bypasses the list's own clear. The next
  // row must still start at 0.
  static_cast<Node&>(list).removeAllChildren();
  list.push(makeNode(100, 20, "f"));
  EXPECT_EQ(rows(list), "f@0 ");
  EXPECT_TRUE(list.row(0).isRunning());
}

TEST_F(WidgetLists, MakeRowsFromATemplate) {
  auto& list = this->list(0);
  auto pattern = make<Button>();
  pattern->setContentSize({100, 50});
  pattern->setText("x");
  pattern->setVisible(false);
  scene->addChild(pattern, 0, "Panel_item");
  // The list takes the pattern out of the scene. Copies keep its name but are visible even though
  // the pattern is hidden, and a search by name finds the first copy.
  list.setTemplate(*pattern);
  EXPECT_EQ(scene->findChild("Panel_item"), nullptr);
  for (const char* text : {"a", "b"}) dynamic_cast<Button&>(list.pushTemplateCopy()).setText(text);
  EXPECT_EQ(rows(list), "Panel_item@0 Panel_item@50 ");
  EXPECT_TRUE(list.row(0).isVisible());
  EXPECT_EQ(list.child<Button>("Panel_item").getText(), "a");
}

TEST_F(WidgetLists, CanJumpRightAfterFilling) {
  auto& list = this->list();
  logScrolling(list);
  // There is no step between filling and jumping, so the jump must work with the new content
  // height, not with that of the last frame.
  list.jumpToPercent(100);
  EXPECT_EQ(list.getPercent(), 100);
  EXPECT_EQ(list.row(9).convertToWorldSpace({}), (Vec2{0, 0}));
  step();
  list.scrollToPercent(100 / 3.f, 0.4);
  step(3);
  EXPECT_GT(list.getPercent(), 34);
  step();
  EXPECT_NEAR(list.getPercent(), 100 / 3.f, 0.01);
  // The last argument makes the speed even: one step of 0.1 is half of the 0.2, so half of the
  // 33.3 percent is left.
  list.scrollToPercent(0, 0.2, false);
  step();
  EXPECT_NEAR(list.getPercent(), 100 / 6.f, 0.01);
  finishScrolling();
  // The jump gives "end stop ", the first scroll "~stop " as it rests in the middle, and the
  // second "~start stop ".
  EXPECT_EQ(takeEventLog(), "end stop ~stop ~start stop ");
  list.jumpToPercent(50);
  list.clear();
  for (int i = 0; i < 10; ++i) list.push(makeNode(100, 50));
  EXPECT_EQ(list.getPercent(), 0) << "After it is filled again, the list must start at the top.";
}

TEST_F(WidgetLists, ScrollWithTheFinger) {
  auto& list = this->list();
  logScrolling(list);
  list.onSelect = [this](size_t row) { eventLog += textf("row %zu ", row); };
  auto& button = add(make<Button>(), {0, 0, 100, 50}, &list.row(1));
  button.onClick = [this] { eventLog += "click "; };

  tap({50, 125});
  EXPECT_EQ(takeEventLog(), "row 1 click ");
  // A movement of 9 points still counts as a tap.
  drag({50, 125}, {0, 9});
  EXPECT_EQ(takeEventLog(), "row 1 click ");
  // Only the vertical part scrolls: 60 of 300 points are 20 percent, so the distance needed to
  // recognize a drag isn't lost. The button under the finger must not be clicked.
  drag({50, 125}, {30, 60});
  finishScrolling();
  EXPECT_EQ(takeEventLog(), "~stop ");
  EXPECT_NEAR(list.getPercent(), 20, 0.01);
  // From 60 points, a drag back by 100 leads to -40, beyond the edge, from where the list springs
  // back.
  drag({50, 100}, {0, -100});
  EXPECT_LT(list.getPercent(), 0) << "The list must move past its end.";
  finishScrolling();
  EXPECT_EQ(list.getPercent(), 0);
  EXPECT_EQ(takeEventLog(), "~start stop ");

  list.setBounce(false);
  drag({50, 100}, {0, -100});
  EXPECT_EQ(list.getPercent(), 0);
  list.setScrollEnabled(false);
  drag({50, 100}, {0, 100});
  EXPECT_EQ(list.getPercent(), 0);
}

TEST_F(WidgetLists, SlowDownEquallyAtAnyFrameRate) {
  std::vector<float> rests;
  // The finger is lifted while moving, so the list coasts. The resting place must be nearly the
  // same for short frames and for one of half a second; 0.05 percent of the 4800 points to scroll
  // are 2.4 points.
  for (double frame : {1 / 120., 1 / 30., 0.5}) {
    auto& list = this->list(100);
    drag({50, 50}, {0, 100}, false);
    const float released = list.getPercent();
    for (double time = 0; time < 5; time += frame) step(1, frame);
    EXPECT_GT(list.getPercent(), 2 * released);
    rests.push_back(list.getPercent());

    // Coasting from just before the end must come to rest exactly at the end, even if one long
    // frame carries the list past it.
    list.jumpToPercent(99);
    drag({50, 50}, {0, 100}, false);
    for (double time = 0; time < 5; time += frame) step(1, frame);
    EXPECT_EQ(list.getPercent(), 100);
    list.removeFromParent();
  }
  EXPECT_NEAR(rests[0], rests[1], 0.05);
  EXPECT_NEAR(rests[0], rests[2], 0.05);
}

TEST_F(WidgetLists, NestedOnesScrollInDirectionOfFinger) {
  auto& outer = this->list();
  auto inner = make<ListView>(Size{100, 50}, ScrollView::Direction::Horizontal);
  for (int i = 0; i < 4; ++i) inner->push(makeNode(50, 50));
  outer.insert(inner, 0);
  const struct {
    Vec2 by;
    bool scrollsOuter, scrollsInner;
  } cases[] = {{{-50, 5}, false, true}, {{-50, 40}, false, true}, {{5, 50}, true, false}};
  for (auto [by, scrollsOuter, scrollsInner] : cases) {
    outer.jumpToPercent(0);
    inner->jumpToPercent(0);
    drag({60, 160}, by);
    finishScrolling();
    EXPECT_EQ(outer.getPercent() > 0, scrollsOuter) << by.x << "," << by.y;
    EXPECT_EQ(inner->getPercent() > 0, scrollsInner) << by.x << "," << by.y;
  }
}

class WidgetPages : public WidgetLists {
 protected:
  WidgetPages() {
    for (int i = 0; i < 4; ++i) pages.push(makeNode(100, 100, std::to_string(i)));
    pages.onTurn = [this](size_t page) { eventLog += textf("turn %zu ", page); };
  }
  // Gives the name of the page less than half a width from its place, together with the current
  // index. While a page is turning, the two can differ, as in "0 as 2".
  std::string visiblePage() {
    std::string text;
    for (size_t i = 0; i < pages.count(); ++i)
      if (std::abs(pages.page(i).convertToWorldSpace({}).x) < 50)
        text += textf("%s as %zu", pages.page(i).getName().c_str(), pages.currentIndex());
    return text;
  }
  // Initialized before the constructor's body runs, which fills it.
  PageView& pages = add(make<PageView>(), {0, 0, 100, 100});
};

TEST_F(WidgetPages, TurnIfDraggedPastThreshold) {
  const struct {
    float distance;
    bool stops;
    const char *events, *page;
  } cases[] = {
      {-45, true, "", "0 as 0"},         {-55, true, "turn 1 ", "1 as 1"},
      {-45, false, "turn 2 ", "2 as 2"}, {55, true, "turn 1 ", "1 as 1"},
      {95, true, "turn 0 ", "0 as 0"},   {95, true, "", "0 as 0"},
  };
  // Each row starts on the page where the last one ended. Half the width of 100 is the threshold,
  // but a flick of 45 turns as well, and a drag on the first page towards the front changes
  // nothing.
  for (auto& row : cases) {
    drag({50, 50}, {row.distance, 0}, row.stops);
    EXPECT_EQ(eventLog, "") << "The turn must be reported only when the page has arrived.";
    finishScrolling();
    EXPECT_EQ(takeEventLog(), row.events) << row.distance;
    EXPECT_EQ(visiblePage(), row.page) << row.distance;
  }
  pages.setMinDragFraction(0.2f);
  drag({50, 50}, {-25, 0});
  finishScrolling();
  EXPECT_EQ(takeEventLog(), "turn 1 ");
}

TEST_F(WidgetPages, CanBeTurnedByProgram) {
  pages.turnTo(2);
  EXPECT_EQ(takeEventLog() + visiblePage(), "0 as 2");
  step(1, 0.1);
  tap({50, 50});
  finishScrolling();
  EXPECT_EQ(takeEventLog() + visiblePage(), "turn 2 2 as 2") << "A tap must not stop the turn.";
  pages.turnTo(2);
  finishScrolling();
  EXPECT_EQ(takeEventLog(), "");
  // An index that is too high ends at the last page. Without a duration the page is there at once,
  // yet the event comes only with a later step.
  pages.turnTo(99, 0);
  EXPECT_EQ(visiblePage(), "3 as 3");
  finishScrolling();
  EXPECT_EQ(takeEventLog(), "turn 3 ");
}

TEST_F(WidgetPages, CanBeAddedAndRemovedWhileShown) {
  pages.turnTo(3, 0);
  step();
  // Keeps the page alive after its removal, as it is added again below.
  Ref<Node> first(&pages.page(0));
  pages.remove(0);
  EXPECT_EQ(visiblePage(), "3 as 2");
  pages.push(first);
  EXPECT_EQ(visiblePage(), "3 as 2");
  pages.insert(makeNode(100, 100, "new"), 0);
  EXPECT_EQ(visiblePage(), "3 as 3");
  EXPECT_EQ(takeEventLog(), "turn 3 ") << "No other page may have turned since.";
  pages.remove(3);
  EXPECT_EQ(visiblePage(), "0 as 3") << "The next page must take its place.";
  // The removed page was the last one, so the page before it is shown and the index falls to 2.
  pages.remove(3);
  EXPECT_EQ(visiblePage(), "2 as 2");
  pages.clear();
  step();
  EXPECT_EQ(pages.currentIndex(), 0u);
}

TEST_F(WidgetPages, AreCopiedWithTheirContent) {
  pages.turnTo(1, 0);
  step();
  takeEventLog();
  // The copy is made while a finger rests on the original, and must still react to a new drag.
  touchDown({50, 50});
  Ref<Node> original(&pages);
  auto copy = pages.clone();
  pages.removeFromParent();
  scene->addChild(copy);
  auto& copiedPages = dynamic_cast<PageView&>(*copy);
  EXPECT_EQ(copiedPages.count(), 4u);
  EXPECT_EQ(copiedPages.currentIndex(), 1u);
  drag({50, 50}, {-60, 0});
  finishScrolling();
  EXPECT_EQ(copiedPages.currentIndex(), 2u);
  // The copy turns silently, because the handler of the original isn't copied.
  EXPECT_EQ(takeEventLog(), "");
  EXPECT_EQ(pages.currentIndex(), 1u);
}

}  // namespace
