// What screens are made of: lists that are filled from records, requests to the server, and message
// boxes.
#include <cmath>

#include "engine/layout/Layout.h"
#include "engine/ui/Widgets.h"
#include "module/game/def/Grow.h"
#include "module/game/others/LRichLabel.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Buttons.h"
#include "module/hall2/script/component/ItemCell.h"
#include "module/hall2/script/component/RankBoard.h"
#include "module/hall2/script/component/RollingDigits.h"
#include "module/hall2/script/data/Awards.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/data/GoldCards.h"
#include "module/public/script/component/Countdown.h"
#include "module/public/script/component/PageBar.h"
#include "module/public/script/mvc/Parts.h"
#include "module/public/script/utils/MessageBox.h"
#include "module/public/script/utils/VQTimeUtil.h"
#include "module/sdk/pb/Ask.h"
#include "module/sdk/pb/KeepAlive.h"
#include "test/ServerFixture.h"

namespace {

// Starts the program against the test servers and leaves an empty scene, to which each test adds
// small layouts of its own. The connection is not made here: a test that sends requests must
// connect first.
class KitParts : public ServerFixture {
 protected:
  KitParts() {
    startWithAgreement();
    hall();  // loads its pictures
    director().replaceScene(make<Scene>());
    runFor(0.1);
  }

  // The scene owns the new page. A test that needs it after its removal from the scene must hold a
  // Ref.
  Node& page(const char* layout) {
    return director().getRunningScene()->addChild(parseLayout(layout, "page"));
  }
  // Makes the records 0 to count - 1, so a row's text or tag tells which record filled it.
  static Value numbers(int count) {
    Value list = Value::list();
    for (int i = 0; i < count; ++i) list.push(i);
    return list;
  }
};

TEST_F(KitParts, RefilledListsKeepTheirPosition) {
  const Parts parts(page(R"(Panel root 400x600
  ListView List @200,300 300x200
  Panel Row 300x50
    Label Text_name ""
  ListView Grid @200,100 300x200
  Panel Panel_box @200,500 300x120
    Image Image_dot 90x50 hidden)"));
  const auto setNumber = [](Row row, const Value& number) { row.setText("Text_name", number); };
  auto& list = parts.part<ListView>("List");
  parts.fillList("List", "Row", numbers(20), setNumber);
  list.jumpToPercent(50);
  const float middle = list.getPercent();
  parts.fillList("List", "Row", numbers(20), setNumber);
  EXPECT_EQ(list.count(), 20u);
  EXPECT_FLOAT_EQ(list.getPercent(), middle);
  EXPECT_EQ(list.row(19).child<Label>("Text_name").getText(), "19");
  // The place of a row in the window is the offset of the scrolled inner node plus the row's own
  // position in it. Neither alone would show whether the row has moved on the screen.
  const float rowPosition = list.innerNode().getPositionY() + list.row(10).getPositionY();
  // When the list grows, the offset must stay, not the percentage. Without gaps, 20 rows of 50 in
  // a window of 200 scroll over 800, so the middle is at 400. With 40 rows they scroll over 1800,
  // and 50 percent would jump to 900.
  parts.fillList("List", "Row", numbers(40), setNumber);
  EXPECT_FLOAT_EQ(list.innerNode().getPositionY() + list.row(10).getPositionY(), rowPosition);
  // If the rows have tags, the visible ones stay where they are when others are added above them.
  const auto mark = [](Row row, const Value& number) { row.node.setTag(int(number.toInt())); };
  parts.fillList("List", "Row", numbers(20), mark);
  list.jumpToPercent(50);
  const float tenthRowPosition = list.innerNode().getPositionY() + list.row(10).getPositionY();
  // Three records in front move the record 10 from row 10 to row 13. Its tag is what lets the list
  // recognise it.
  Value extended = Value::list({100, 101, 102});
  for (const Value& number : numbers(20)) extended.push(number);
  parts.fillList("List", "Row", extended, mark);
  EXPECT_FLOAT_EQ(list.innerNode().getPositionY() + list.row(13).getPositionY(), tenthRowPosition);
  // A null value counts as an empty list and removes the rows.
  parts.fillList("List", "Row", {}, setNumber);
  EXPECT_EQ(list.count(), 0u);

  const auto nothing = [](Row, const Value&) {};
  parts.fillGrid("Grid", "Row", numbers(3), nothing);
  EXPECT_EQ(parts.part<ListView>("Grid").count(), 3u) << "The grid is too narrow for two columns.";

  // The items are spread evenly over the lines, and the last line is centred. Filling the panel
  // again replaces the first items.
  const auto dotPositions = [&](int count) {
    std::vector<Vec2> positions;
    parts.fillPanel(
        "Panel_box", "Image_dot", numbers(count),
        [&](Row dot, const Value&) { positions.push_back(dot.node.getPosition()); }, 10);
    return positions;
  };
  EXPECT_EQ(dotPositions(5).size(), 5u);
  EXPECT_EQ(dotPositions(3), (std::vector<Vec2>{{50, 60}, {150, 60}, {250, 60}}));
  EXPECT_EQ(dotPositions(4), (std::vector<Vec2>{{100, 90}, {200, 90}, {100, 30}, {200, 30}}));
  // The hidden Image_dot and its four copies make five. Copies left over from the earlier calls
  // would raise the number.
  EXPECT_EQ(parts.part("Panel_box").getChildren().size(), 5u);
}

TEST_F(KitParts, PartsAreFoundAtAnyDepth) {
  const Parts parts(page(R"(Window "one" 600x400
  Label Text_name "outside"
  ListView List 300x200
    Row Panel_row 300x80
      Label Text_name "in a row"
  Panel Panel_a
    Label Text_count "a"
  Panel Panel_b
    Panel Panel_c
      Label Text_count "b")"));
  // The layout above has no Text_title: it comes with Window, which also puts the page's own nodes
  // into Panel_view.
  parts.setText("Text_title", "two");
  EXPECT_EQ(parts.part<Label>("Panel_view/Text_title").getText(), "two");
  // The label of the same name inside the list's row is not a second match, so this short name is
  // unambiguous.
  EXPECT_EQ(parts.part<Label>("Text_name").getText(), "outside");
  EXPECT_EQ(parts.part<Label>("Panel_b/Text_count").getText(), "b");
  // Two panels have a Text_count, so the short name is reported as an error that lists both full
  // paths. A longer path, as above, tells them apart.
  parts.setText("Text_count", "?");
  EXPECT_EQ(takeErrors(),
            "\"root\" has more than one Text_count: Panel_view/Panel_a/Text_count and "
            "Panel_view/Panel_b/Panel_c/Text_count\n");

  // No row has the index 9, so a tap that does nothing can't pass for a tap on row 0.
  size_t chosen = 9;
  parts.fillList("List", "Panel_row", numbers(2), [&](Row row, const Value& number) {
    row.setText("Text_name", number);
    row.setChosen(row.index == 1);
    // The index is copied because the handler runs long after the Row passed to this function is
    // gone.
    row.click([&chosen, index = row.index] { chosen = index; });
  });
  EXPECT_EQ(parts.part<Label>("Text_name").getText(), "outside");
  const auto& list = parts.part<ListView>("List");
  EXPECT_TRUE(list.row(1).child("Image_chosen").isVisible());
  tap(list.row(0));
  EXPECT_EQ(chosen, 0u);
}

TEST_F(KitParts, TabsReportTheChosenOne) {
  const Parts parts(page("Panel root 400x100\n  Button A 90x50\n  Button B 90x50"));
  std::string shown;
  parts.setTabs({"A", "B"}, [&](size_t tab) { shown += char('A' + tab); }, 1);
  parts.part<Button>("B").click();
  parts.part<Button>("A").click();
  // The start on tab 1 and the two clicks give only two letters: choosing B at the start and
  // clicking it again is reported once.
  EXPECT_EQ(shown, "BA");
}

TEST_F(KitParts, RepeatedRequestIsAnsweredOnce) {
  bool connected = false;
  keepAlive().startConnect([&] { connected = true; }, [] {});
  // Without a connection the requests below would get no replies, so the test stops here.
  ASSERT_TRUE(waitUntil([&] { return connected; }));
  Ref<Node> owner(&page("Panel root 400x100"));
  const auto isWaiting = [&] { return findVisible("Wait") != nullptr; };
  int replyCount = 0;
  const auto countReply = [&](const Value&) { ++replyCount; };
  askServer(*owner, "games", Value::record(), countReply);
  // The loading sign appears at once, before the server could reply.
  EXPECT_TRUE(isWaiting());
  EXPECT_TRUE(waitUntil([&] { return replyCount == 1; }, 5));
  EXPECT_FALSE(isWaiting());

  replyCount = 0;
  // The second request has the same owner and name, so it takes the place of the first and only
  // one reply is counted.
  for (int i = 0; i < 2; ++i) askServer(*owner, "games", Value::record(), countReply);
  EXPECT_TRUE(waitUntil([&] { return replyCount == 1; }, 5));
  EXPECT_FALSE(isWaiting()) << "The newer request gets the reply, and no loading sign may stay.";

  askServer(*owner, "games", Value::record(), countReply);
  owner->removeFromParent();
  // Removal from the scene isn't enough, since this Ref still keeps the node alive. Its reply must
  // be dropped once the node is deleted.
  owner = nullptr;
  runFor(2);
  EXPECT_EQ(replyCount, 1) << "The node that sent the request is deleted.";
  EXPECT_FALSE(isWaiting());

  // From here on the server doesn't answer. The loading sign must still be there after 9 seconds
  // and be gone after 11, so that a lost reply can't block the screen for good.
  testServers->game.isSilent = true;
  const Ref<Node> patient(&page("Panel root 400x100"));
  askServer(*patient, "games", Value::record(), countReply);
  runFor(9);
  EXPECT_TRUE(isWaiting());
  runFor(2);
  EXPECT_FALSE(isWaiting());

  EXPECT_TRUE(checkReply("games", {{"resultId", 0}}));
  // The messages have no entry for 2, but the reply is a failure all the same.
  EXPECT_FALSE(checkReply("games", {{"resultId", 2}}, {{1, "one"}}));
  // The boolean false means failure, whereas the number 0 in the same field means success, so the
  // type of the value matters.
  EXPECT_FALSE(checkReply("games", {{"result", false}, {"msg", "no"}}));
  EXPECT_TRUE(checkReply("games", {{"result", 0}})) << "A numeric result of 0 means success.";
  EXPECT_FALSE(checkReply("games", {{"isSucc", false}}));
}

TEST_F(KitParts, MessageBoxMayReplaceScene) {
  // An empty text opens no box at all.
  newDialog("", [] {});
  EXPECT_FALSE(view("Image_bg"));
  newDialog("Leave?", [] { hall().replaceScene("ComingView"); });
  runFor(0.5);
  // The box is the last child of the scene, above everything else. It belongs to that scene, so
  // this reference must not be used once the tap below has replaced the scene.
  Node& box = *director().getRunningScene()->getChildren().back();
  // No function for cancelling was passed, so there is only one button.
  EXPECT_FALSE(box.child("Image_bg/Button_cancel").isVisible());
  tap(box.child("Image_bg/Button_sure"));
  runFor(0.2);
  EXPECT_TRUE(view("ComingView"));
}

TEST_F(KitParts, LongQuestionFitsIntoItsBox) {
  for (const int lines : {1, 5, 12, 60}) {
    SCOPED_TRACE(lines);
    std::string text = "Leave?";
    for (int line = 1; line < lines; ++line) text += "\nor stay?";
    newDialog(text);
    runFor(0.5);
    Node& plate = director().getRunningScene()->getChildren().back()->child("Image_bg");
    const Rect box = plate.getBoundingBox();
    EXPECT_GT(box.y, 0);
    EXPECT_LT(box.top(), 720);
    const auto& label = plate.child<Label>("Text_text");
    // The number of lines times the font size is the least height the text can have. If it exceeds
    // the label's height, lines are cut off, so long texts need a smaller font or a larger box.
    EXPECT_LE(float(label.lineCount()) * label.getFontSize(), label.getContentSize().height);
    EXPECT_LT(label.getBoundingBox().top(), plate.child("Text_title").getPositionY());
    tap(plate.child("Button_sure"));
  }
}

TEST_F(KitParts, PagesTurnInACircle) {
  for (const int count : {0, 1, 2, 3}) {
    std::string layout = "Panel root 400x300\n  Panel Dots 100x20\n  PageView Pages 300x200";
    for (int i = 0; i < count; ++i) layout += "\n    Panel Page" + std::to_string(i) + " 300x200";
    Node& root = page(layout.c_str());
    auto& pages = root.child<PageView>("Pages");
    newCirclePageBar(pages, root.child("Dots"));
    std::string shownPages;
    // Without pages there is no current one to ask for its name. That case only checks that the
    // page bar can be created.
    for (int turn = 0; turn < 4 && count > 0; ++turn) {
      shownPages += pages.page(pages.currentIndex()).getName().back();
      // After the last page this index is one too high, and the circle must lead back to the
      // first: three pages give 0, 1, 2, 0.
      pages.turnTo(pages.currentIndex() + 1);
      // The turn is animated, and the next one must start from a page at rest.
      runFor(1.5);
    }
    EXPECT_EQ(shownPages, (std::array{"", "0000", "0101", "0120"})[size_t(count)]);
    root.removeFromParent();
  }
}

// A number that is cut off would look like a smaller one.
TEST_F(KitParts, LongNumberIsNarrowedNotCut) {
  const Parts parts(page("Panel root 200x40\n  Label Text_own \"\" size=20\n"));
  const auto& label = parts.part<Label>("Text_own");
  // A number is narrowed as far as the width demands. A name stops at the scale 0.75: its eleven
  // characters of about 20 each would need 84 / 220 = 0.38, which is too narrow to read.
  constexpr float kMaxWidth = 84, kMinScale = 0.75f;
  parts.setText("Text_own", 98'765'432'100, kMaxWidth);
  EXPECT_LT(label.getScaleX(), kMinScale);
  EXPECT_NEAR(label.getContentSize().width * label.getScaleX(), kMaxWidth, 0.1);
  parts.setText("Text_own", "没有人会有这么长的名字", kMaxWidth);
  EXPECT_EQ(label.getScaleX(), kMinScale);
}

TEST_F(KitParts, ItemsHaveTheirAmounts) {
  constexpr int kGold = Grow::GOLD, kGun = 1000200, kNoItem = 5;
  // Amounts are written in full below 10,000 and in units of 万, ten thousand, above: 15,000
  // becomes 1.5万.
  EXPECT_EQ(itemAmountText(kGold, 9999), "x9999");
  EXPECT_EQ(itemAmountText(kGold, 15'000), "x1.5万");
  // For a gun the amount is a time in seconds, shown in days, and -9 means that it is permanent.
  EXPECT_EQ(itemAmountText(kGun, 2 * kSecondsPerDay), "2天");
  EXPECT_EQ(itemText(kGun, -9), "机械先锋Ⅰ(永久)");
  EXPECT_EQ(itemText(kGold, 5), "金币x5");
  // An id without a picture gives an empty path, but an unknown id still gives a path made from
  // its number.
  EXPECT_EQ(itemIconPath(kNoItem), "");
  EXPECT_EQ(itemIconPath(123456789), "Items/123456789.png");

  Label label;
  // Less than a whole second is left, which already reads as zero.
  showCountdown(label, VQTimeUtil::getCurrentServerTime() + 500);
  EXPECT_EQ(label.getText(), "00:00:00");
}

TEST_F(KitParts, RewardsGoldCardsAndTimesAreComputed) {
  // A step gives as many of item 100001 as its charge and one of item 1001001, so the sums below
  // show which steps were counted.
  const auto step = [](int charge, int state) -> Value {
    return {{"charge", charge},
            {"state", state},
            {"growId", Value::list({100001, 1001001})},
            {"growValue", Value::list({charge, 1})}};
  };
  const auto awards = [&](int total, std::initializer_list<Value> steps) {
    return checkFriendsInvitationAward(
        {{"friendTotalCharge", total}, {"friendTotalChargeAwards", Value::list(steps)}});
  };
  const auto oneClaimed = awards(20, {step(10, 1), step(20, 1), step(30, 1)});
  // The total of 20 reaches the steps 10 and 20 but not 30: 10 + 20 = 30 of the first item and 1 +
  // 1 = 2 of the second.
  EXPECT_EQ(oneClaimed.claimableItems, parseAwardItems("100001,30;1001001,2"));
  EXPECT_TRUE(oneClaimed.itemsIfAllClaimed.isNull());
  // In state 2 a step is already claimed. With nothing left to claim, the same sums move to
  // itemsIfAllClaimed, which is null otherwise.
  const auto all = awards(20, {step(10, 2), step(20, 2)});
  EXPECT_TRUE(all.claimableItems.empty());
  EXPECT_EQ(all.itemsIfAllClaimed, oneClaimed.claimableItems);
  EXPECT_TRUE(checkFriendsInvitationAward({}).itemsIfAllClaimed.isNull());

  EXPECT_EQ(goldCard(1001721).value, 200'000);
  // These ids have no card and give an empty name instead of an error. Joined, the names are empty
  // only if both are.
  EXPECT_EQ(goldCard(1001719).name + goldCard(1001734).name, "");
  VQTimeUtil::setServerTime(kNowMillis);  // 13 minutes and 20 seconds past the hour
  // From 13:20 the next multiple of 5 minutes is 15:00, 100 seconds away, and the next multiple of
  // 10 is 20:00, 400 seconds away.
  EXPECT_EQ(secondsToNextInterval(5), 100);
  EXPECT_EQ(secondsToNextInterval(10), 400);
}

TEST_F(KitParts, TagsFormatText) {
  int tapped = 0;
  Node& root = page("Panel root 400x100");
  auto& label = root.addChild(
      make<LRichLabel>("lost[fontColor=00ff00 callback=1]Go[/fontColor][fontSize=40]ld[/fontSize]",
                       LRichLabel::Settings{.callbacks = {[&] { ++tapped; }}}));
  label.setPosition(200, 50);
  const auto letters = label.getChildren();
  // The children are the letters G, o, l and d. The text before the first tag, "lost", is not
  // shown.
  ASSERT_EQ(letters.size(), 4u);
  EXPECT_EQ(dynamic_cast<Label&>(*letters[0]).getTextColor(), (Color{0, 255, 0}));
  EXPECT_EQ(dynamic_cast<Label&>(*letters[3]).getFontSize(), 40);
  // The o lies inside the tag with callback=1, and callbacks are counted from 1, so this calls the
  // first in the list.
  tap(*letters[1]);
  EXPECT_EQ(tapped, 1);
  label.playFadeInAnim();
  runFor(0.1);
  EXPECT_TRUE(label.isRunningAnim());
  // The letters appear one after another, so the last is still invisible when the animation has
  // just begun.
  EXPECT_EQ(letters[3]->getOpacity(), 0);
  runFor(0.5);
  EXPECT_FALSE(label.isRunningAnim());
}

TEST_F(KitParts, DigitsRollToLastNumber) {
  Node& panel = page("Panel Panel_num 160x40");
  // Each digit has a window with a strip that moves 40 per digit, so the strip's position divided
  // by 40 is the digit shown. Rounding absorbs small errors of the animation.
  const auto shown = [&] {
    std::string digits;
    for (const auto& window : panel.child("digits").getChildren())
      digits += std::to_string(int(std::lround(window->getChildren()[0]->getPositionY() / 40)));
    return digits;
  };
  rollDigits(panel, 4, 1290);
  runFor(1);
  rollDigits(panel, 4, 305);  // a lower number, before the first one is reached
  runFor(3.2);
  EXPECT_EQ(shown(), "0305");
  // A number with more than four digits is shown as 9999, the highest that fits, not as its last
  // four digits.
  rollDigits(panel, 4, 123'456);
  runFor(3.2);
  EXPECT_EQ(shown(), "9999");
}

// After two players in the first place comes the third place. A player with rank 0 isn't in the
// ranking.
TEST(Boards, PlayersMayShareAPlace) {
  const auto read = [](std::initializer_list<int> ranks, int64_t lastRank) {
    Value players = Value::list();
    for (const int rank : ranks) players.push({{"rank", rank}});
    std::string text;
    for (const auto& [rank, holder] : listPlaces(players, lastRank))
      text += std::to_string(rank) + (holder ? " " : "? ");
    return text;
  };
  // The two first players take up the places 1 and 2, so 2 is not listed as vacant. The places 4
  // and 5 have no holder, marked by "?".
  EXPECT_EQ(read({3, 1, 0, 1}, 5), "1 1 3 4? 5? ");
  // Rank 7 is beyond the last place, 2, and is left out.
  EXPECT_EQ(read({2, 7}, 2), "1? 2 ");
  // A last rank of 0 means no limit, and no vacant places are added.
  EXPECT_EQ(read({7, 2}, 0), "2 7 ");
}

}  // namespace
