// The activity centre and the newcomer centre: each registered page opens, and all its controls are
// pressed twice. New pages are tested automatically.
#include <filesystem>

#include "module/game/controller/MainController.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ActiveData.h"
#include "module/hall2/script/data/CsvData.h"
#include "module/hall2/script/data/SwitchData.h"
#include "module/hall2/script/views/activities/TierPage.h"
#include "test/ActivityFixture.h"
#include "test/Approved.h"

namespace {

using ActivityPages = ActivityFixture;

class EveryActivity : public ActivityFixture, public testing::WithParamInterface<int> {
 protected:
  void SetUp() override {
    frameSeconds = 0.1;
    ActivityFixture::SetUp();
  }
};

// The server sends no totals here. Whatever the player wins, the client must count the same as the
// server.
TEST_P(EveryActivity, OpensAndHandlesEveryButton) {
  testServers->game.setMood("totals-never");
  const int type = GetParam();
  Approved approved(testServers->game);
  ButtonWalker things(
      [&] {
        returnToLobby();
        openCentre(centreOf(type), Value::list({endedActivityEntry(type)}));
        hall().removeView("CurrentAwardView");  // may have opened when the page closed
      },
      [] { return findVisible("Panel_page"); });
  ASSERT_EQ(findVisible("Panel_page")->getChildren().size(), 1);
  approved.recordScreen(*findVisible("Panel_page"));
  while (things.next()) {
    approved.preparePress();
    if (!things.press()) continue;
    runFor(0.3);
    things.press();
    runFor(0.3);
    waitUntil([] { return !findVisible("Panel_wait"); });  // an animation
    runFor(0.2);                                           // purchases cause a new request
    EXPECT_EQ(takeErrors(), "") << things.name();
    for (const auto& [growId, count] : serverInventory()) {
      const bool isToken = !data().csv.getItem(growId)["res"];  // only the page counts these
      if (growId < Grow::GOLD || isToken) continue;
      ASSERT_EQ(data().player.count(growId), count) << growId << ", " << things.name();
    }
    approved.recordPress(things.name());
  }
  approved.compareWithFile("EveryActivity", std::to_string(type));
}

Value withoutFields(const Value&) { return Value::record(); }
Value withZeros(const Value& value) {
  if (value.isNumber()) return 0;
  if (value.isText()) return "";
  Value zeros = value;
  for (const Field& field : value.fields()) zeros.set(field.name, withZeros(field.value));
  for (size_t i = 0; value.isList() && i < value.size(); ++i) zeros.at(i) = withZeros(value[i]);
  return zeros;
}
Value withUnevenLists(const Value& value) {
  Value uneven = value;
  bool isCut = false;
  for (const Field& field : value.fields())
    if (!field.value.empty() && field.value.isList() && (isCut = !isCut))
      uneven.at(field.name).eraseAt(0);
  return uneven;
}

// A server with unusual replies: "mood" says how it sends them (see peer/server/Mood.h), "change"
// changes their fields.
struct Server {
  const char *name, *mood;
  Value (*change)(const Value&);
};
void PrintTo(const Server& server, std::ostream* out) { *out << server.name; }
const Server kServers[] = {{"Terse", "no-zeros totals-first rich slow", nullptr},
                           {"Poor", "totals-alone poor", nullptr},
                           {"WithoutFields", "", withoutFields},
                           {"WithZeros", "", withZeros},
                           {"WithUnevenLists", "", withUnevenLists}};

class EveryServer : public ActivityFixture, public testing::WithParamInterface<Server> {
 protected:
  void changeReplies(Value (*change)(const Value&)) {
    testServers->game.claimConditions.clear();  // the changed replies offer unknown rewards
    for (const auto& file :
         std::filesystem::directory_iterator(testServers->game.dataFolder + "/answers"))
      if (const std::string request = file.path().stem(); request.starts_with("active_"))
        testServers->game.handlers[request] = [change](const Value&, const Value& replies) {
          Value changedReply;
          for (const Field& reply : replies.fields())
            changedReply.set(reply.name, change(reply.value));
          return changedReply;
        };
  }
  // Presses each control of the page once.
  void pressAll(int type) {
    Node* centre = openCentre(centreOf(type), Value::list({endedActivityEntry(type)}));
    ASSERT_TRUE(centre);
    Node& page = *findVisible("Panel_page");
    for (size_t i = 0; i < tappableNodes(page).size(); ++i) {
      tap(*tappableNodes(page)[i]);
      runFor(0.3);
      if (hall().getView(centreOf(type).viewName) != centre) break;
    }
    frameSeconds = 0.25;  // time for draws and animations to end
    runFor(12);
    frameSeconds = 0.1;
    EXPECT_EQ(takeErrors(), "");
    returnToLobby();
  }
};

TEST_P(EveryServer, EachPageHandlesItsReplies) {
  frameSeconds = 0.1;
  testServers->game.setMood(GetParam().mood);
  if (GetParam().change) changeReplies(GetParam().change);
  for (const int type : activityTypes()) {
    SCOPED_TRACE(type);
    pressAll(type);
  }
}

TEST_F(ActivityPages, FullPacksFitIntoPages) {
  testServers->game.setMood("rich");
  for (const int type : activityTypes()) {
    ASSERT_TRUE(openCentre(centreOf(type), Value::list({endedActivityEntry(type)})));
    runFor(1);
    EXPECT_EQ(takeErrors(), "") << type;
    returnToLobby();
  }
}

INSTANTIATE_TEST_SUITE_P(Pages, EveryActivity, testing::ValuesIn(activityTypes()),
                         [](const auto& type) { return std::to_string(type.param); });
INSTANTIATE_TEST_SUITE_P(Pages, EveryServer, testing::ValuesIn(kServers),
                         [](const auto& server) { return server.param.name; });

TEST_F(ActivityPages, TypeWithoutPageCausesNoError) {
  ASSERT_TRUE(
      openCentre(kActivityCentre, Value::list({endedActivityEntry(13), endedActivityEntry(1, 8)})));
  press("Button_item#2");
  EXPECT_TRUE(waitForNode("Value_list"));
  press("Button_item");
  EXPECT_EQ(takeErrors(), "");
}

// Both funds send the same request. If the player switches before the reply, he must get the rows
// of the fund that he has opened.
TEST_F(ActivityPages, LateReplyIsShownOnlyInItsEntry) {
  ASSERT_TRUE(openCentre(
      kNewcomerCentre,
      Value::list({endedActivityEntry(202), endedActivityEntry(214), endedActivityEntry(201, 8)})));
  testServers->game.setLag(0.5, 0.5);
  press("Button_item#2");
  press("Button_item#3");
  EXPECT_TRUE(waitForNode("CZJJ/Text_des", "达到10炮倍"));
  EXPECT_FALSE(findVisible("DDJJ"));
}

TEST_F(ActivityPages, EntriesOfSameTypeAreDistinguished) {
  ASSERT_TRUE(openCentre(
      kActivityCentre,
      Value::list({endedActivityEntry(14), endedActivityEntry(1), endedActivityEntry(1, 8)})));
  testServers->game.setLag(0.5, 0.5);
  press("Button_item#2");
  press("Button_item#3");
  pushFromServer("ACTIVE_CONDITION_MAIN_ACKC",
                 {{"id", 7}, {"activeConditionInfos", Value::list()}});
  EXPECT_FALSE(findVisible("Value_list"));
  runFor(1.5);
  EXPECT_TRUE(waitForNode("Value_list/Text_des", "充值 6/6"));
}

TEST_F(ActivityPages, RedDotsShowWhatCanBeClaimed) {
  ASSERT_TRUE(
      openCentre(kActivityCentre, Value::list({endedActivityEntry(1), endedActivityEntry(1, 8)})));
  EXPECT_EQ(data().activeData.getEntries()[0]["redPoint"], 1);
  EXPECT_NE(data().activeData.getEntries()[1]["redPoint"], 1)
      << "This is another entry of the same type.";
  returnToLobby();
  ASSERT_TRUE(
      openCentre(kActivityCentre, Value::list({endedActivityEntry(1), endedActivityEntry(1, 8)})));
  EXPECT_EQ(data().activeData.getEntries()[0]["redPoint"], 1)
      << "The red dot must stay when the centre opens again.";
  EXPECT_TRUE(redManager().getRedStateWithKey("btnActivity"));
  returnToLobby();
  openCentre(kActivityCentre, Value::list({endedActivityEntry(1), endedActivityEntry(1, 8)}));
  EXPECT_EQ(data().activeData.getEntries()[0]["redPoint"], 1)
      << "The list arrived again, without the red dot.";
  pushFromServer("ACTIVE_PUSH_MODULE_TYPE_RED_ACKC", {{"module", 3}, {"activityType", 207}});
  EXPECT_FALSE(redManager().getRedStateWithKey("btnNewPlayerAct")) << "No centre lists this type.";
}

// A reply adds a red dot while the player touches another entry. This must still be a tap.
TEST_F(ActivityPages, NewRedDotDoesNotCancelTap) {
  ASSERT_TRUE(
      openCentre(kActivityCentre, Value::list({endedActivityEntry(14), endedActivityEntry(1)})));
  const Node& row = *findVisible("Button_item#2");
  const Vec2 pixel = director().designToFrame().apply(row.convertToWorldSpace(boxOf(row).center()));
  director().touchDown(0, pixel);
  data().activeData.setRedPoint(endedActivityEntry(1), true);
  director().touchUp(0, pixel);
  EXPECT_TRUE(waitForNode("Value_list"));
}

// A newer server may send types that this client doesn't know. The previous page must be gone, so
// that nothing on it can be bought.
TEST_F(ActivityPages, UnknownTypeShowsEmptyPage) {
  ASSERT_TRUE(
      openCentre(kActivityCentre, Value::list({endedActivityEntry(14), endedActivityEntry(199)})));
  press("Button_item#2");
  EXPECT_TRUE(waitForNode("Text_empty", "暂无内容"));
  EXPECT_TRUE(findVisible("Panel_page")->getChildren().empty());
}

// An animation blocks taps for as long as it says. If another one starts meanwhile, taps are
// blocked until that one ends.
TEST_F(ActivityPages, AnimationsBlockTaps) {
  auto* centre = dynamic_cast<ActivityCentre*>(
      openCentre(kActivityCentre, Value::list({endedActivityEntry(1), endedActivityEntry(14)})));
  ASSERT_TRUE(centre);
  centre->blockTaps(1);
  runFor(0.5);
  centre->blockTaps(2);
  runFor(1);
  press("Button_item#2");
  EXPECT_TRUE(waitForTip("点击太快了！"));
  EXPECT_TRUE(findVisible("Value_list"));
  runFor(1.2);
  press("Button_item#2");
  EXPECT_TRUE(waitForNode("Panel_packs"));
}

// After a purchase the request is sent again, though the last reply is less than 15 s old.
TEST_F(ActivityPages, PurchaseRequestsPageAgain) {
  ASSERT_TRUE(
      openCentre(kActivityCentre, Value::list({endedActivityEntry(14), endedActivityEntry(1)})));
  press("Button_item#2");
  runFor(0.3);
  press("Button_item");
  runFor(0.3);
  EXPECT_EQ(requestCount("active_discount_gift"), 1)
      << "Opening the page again within 15 s must not send another request.";
  pushFromServer("CHARGE_NOTIFY_ACKC", {{"shopId", 8003}, {"buyCount", 1}});
  EXPECT_EQ(requestCount("active_discount_gift"), 2);
  press("Button_item#2");
  pushFromServer("CHARGE_NOTIFY_ACKC", {{"shopId", 8003}, {"buyCount", 1}});
  press("Button_item");
  runFor(0.3);
  EXPECT_EQ(requestCount("active_discount_gift"), 3)
      << "Without a new request the pack could be bought twice.";
}

// The same after a draw: if the player leaves during its animation, the last reply is out of date.
TEST_F(ActivityPages, DrawRequestsPageAgain) {
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({endedActivityEntry(11)})));
  press("Button_start");
  runFor(0.3);
  returnToLobby();
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({endedActivityEntry(11)})));
  EXPECT_TRUE(waitForNode("Text_lastTimes", "11"));
}

// The list was requested before the notice was read.
TEST_F(ActivityPages, ReadNoticeHasNoRedDot) {
  openCentre(kActivityCentre, Value::list({endedActivityEntry(61)}));
  returnToLobby();
  Value notice = endedActivityEntry(61);
  notice.set("redPoint", 1);
  openCentre(kActivityCentre, Value::list({notice}));
  EXPECT_FALSE(findVisible("Button_item/red_dot"));
}

// If the server keeps sending an end that has passed, the request isn't repeated every second.
TEST_F(ActivityPages, PassedEndIsRequestedOnce) {
  const int64_t end = VQTimeUtil::getCurrentServerTime() + 3000;
  testServers->game.handlers["active_novice_task_info"] = [=](const Value&, Value replies) {
    replies.at("ACTIVE_NOVICE_TASK_INFO_ACKC").merge({{"activeEndTime", end}});
    return replies;
  };
  ASSERT_TRUE(openCentre(kNewcomerCentre, Value::list({endedActivityEntry(209)})));
  runFor(8);
  EXPECT_EQ(requestCount("active_novice_task_info"), 2);
  EXPECT_TRUE(waitForNode("RWTZ/Text_activeTime", "剩余时间：已结束"));
}

// Closing a centre opens the limited-time shop once a day, but the newcomer centre doesn't do so in
// a room.
TEST_F(ActivityPages, LimitedShopOpensOnceADay) {
  for (const auto& [centre, zone, opensShop] : {std::tuple(&kActivityCentre, 0, true),
                                                {&kActivityCentre, 3, true},
                                                {&kNewcomerCentre, 0, true},
                                                {&kNewcomerCentre, 3, false}}) {
    const int64_t now = VQTimeUtil::getCurrentServerTime();
    data().player.setPlayer(
        {{"limitTimeBuyInfo", {{"startTime", now - 1000}, {"endTime", now + 600'000}}}});
    for (const bool isFirst : {true, false}) {
      ASSERT_TRUE(openCentre(
          *centre, Value::list({endedActivityEntry(centre == &kActivityCentre ? 1 : 201)})));
      mainController().curZoneId = zone;
      press("Button_close");
      EXPECT_EQ(hall().getView("LimitShopLayer") != nullptr, opensShop && isFirst) << zone;
      mainController().curZoneId = 0;
      returnToLobby();
    }
  }
}

// A second tap before the reply must not claim twice. Each time the centre opens, it lists another
// activity, and the one that it showed last is over.
TEST_F(ActivityPages, SecondTapDoesNotClaimAgain) {
  for (const auto& [type, button, claim] :
       {std::tuple(46, "Button_lq", "active_warship_task_award"),
        {44, "Button_all", "active_flower_relation_award"},
        {207, "Button_sign#3", "active_novice_sign_award"}}) {
    ASSERT_TRUE(openCentre(centreOf(type), Value::list({endedActivityEntry(type)})));
    ASSERT_TRUE(waitForNode(button));
    const Node* pressed = findVisible(button);
    testServers->game.setLag(1, 1);
    tap(*pressed);
    runFor(0.2);
    tap(*pressed);
    runFor(2.5);
    EXPECT_EQ(requestCount(claim), 1) << claim;
    testServers->game.setLag(0, 0);
    press("But_ok");
    returnToLobby();
  }
}

// A draw starts an animation. Then the prizes and the new counts are shown. If the page closes
// meanwhile, the prizes are shown, too, but only once.
TEST_F(ActivityPages, DrawsShowPrizesAfterAnimation) {
  const auto isAwarded = [] { return hall().getView("CurrentAwardView") != nullptr; };
  const Inventory original = serverInventory();
  for (const auto& [type, button, countNode, previousCount, newCount] :
       {std::tuple(11, "Button_start", "Text_lastTimes", "12", "11"),
        {22, "Panel_egg1/Button_one", "Text_hammers", "25", "24"},
        {23, "Image_startDuel", "Text_fightingPoint", "130", "120"},
        {28, "Button_once", "Panel_draw/Text_count", "16", "15"},
        {43, "Button_cj", "Text_signs", "35", "5"}})
    for (const bool closes : {false, true}) {
      SCOPED_TRACE(testing::Message() << type << (closes ? ", closed" : ""));
      testServers->game.playerFacts = {{"duelPoints", 130}};
      serverInventory() = original;
      ASSERT_TRUE(openCentre(centreOf(type), Value::list({endedActivityEntry(type)})));
      if (!closes) {
        EXPECT_TRUE(waitForNode(countNode, previousCount));
      }
      press(button);
      runFor(1);
      EXPECT_FALSE(isAwarded()) << "The animation must end first.";
      if (closes) returnToLobby();
      for (int i = 0; i < 20 && !isAwarded(); ++i) runFor(0.5);
      ASSERT_TRUE(isAwarded());
      runFor(1.2);
      press("But_ok");
      runFor(0.3);
      EXPECT_FALSE(isAwarded());
      if (!closes) {
        EXPECT_TRUE(waitForNode(countNode, newCount));
      }
      EXPECT_EQ(takeErrors(), "");
      returnToLobby();
    }
}

// An egg without a prize. The reply has only the new total of an item, which must not be shown as
// won.
TEST_F(ActivityPages, ItemTotalsAreNotShownAsPrizes) {
  testServers->game.handlers["active_egg_info"] = [](const Value&, Value replies) {
    replies.at("ACTIVE_EGG_INFO_ACKC").set("growId", Value::list({1001621}));
    return replies;
  };
  setServerReply("active_egg_lottery", "ACTIVE_EGG_LOTTERY_ACKC",
                 {{"growId", Value::list({1001622})}, {"growValue", Value::list({7})}});
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({endedActivityEntry(22)})));
  press("Panel_egg1/Button_one");
  EXPECT_TRUE(waitForNode("Panel_own/Text_count#2", "x7"))
      << "This is the player's first item of this colour.";
  runFor(1);
  EXPECT_FALSE(hall().getView("CurrentAwardView"));
}

// The player leaves while all balls are in the air. He still sees what they have hit.
TEST_F(ActivityPages, ThrowResultIsShownAfterPageCloses) {
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({endedActivityEntry(52)})));
  press("Text_throw10");
  press("Button_boom");
  runFor(1);
  EXPECT_FALSE(findVisible("Text_content"));
  press("ActivityView/Button_close");
  EXPECT_TRUE(waitForNode("GetAward/Text_content", "*关卡3:海湾兽王*造成伤害3600*"));
  EXPECT_EQ(takeErrors(), "");
}

TEST_F(ActivityPages, RebateIsShownAfterPageCloses) {
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({endedActivityEntry(1)})));
  testServers->game.setLag(1, 1);
  press("Button_receive");
  hall().getView("ActivityView")->removeSelf();  // before the reply
  EXPECT_TRUE(waitForNode("CurrentAwardView/Text_count", "x60000"));
}

// A new day begins while the player chooses, and the activity is over. His choice must not be sent.
TEST_F(ActivityPages, ChoiceIsNotSentAfterActivityEnds) {
  for (const auto& [type, extra, choice] :
       {std::tuple(45, "Panel_extra#2", "active_enjoy_gift_choice"),
        {212, "Button_selected", "active_optional_gift_choice"}}) {
    ASSERT_TRUE(openCentre(centreOf(type), Value::list({endedActivityEntry(type)})));
    press(extra);
    entries_ = Value::list();
    pushFromServer("UPDATE_INFO_ACKC", {{"newDay", true}});
    runFor(0.5);
    press("Button_sure");
    EXPECT_EQ(testServers->game.requestCounts[choice], 0);
    EXPECT_EQ(takeErrors(), "");
    returnToLobby();
  }
}

TEST_F(ActivityPages, QuestionClosesWhenActivityEnds) {
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({endedActivityEntry(28)})));
  press("Button_open");
  press("Button_dhAll");
  EXPECT_TRUE(waitForTip("是否将所有签兑换"));
  entries_ = Value::list();
  pushFromServer("UPDATE_INFO_ACKC", {{"newDay", true}});
  runFor(0.5);
  EXPECT_FALSE(findVisible("Button_sure"));
  EXPECT_TRUE(waitForNode("Text_empty", "暂无活动"));
}

// The bar reaches the middle of a column exactly when its threshold is reached.
TEST(Tiers, BarReachesColumnAtItsThreshold) {
  const Value goals = Value::list({10, 20, 30});
  for (const auto& [points, reach] :
       {std::pair(0, 0.f), {5, 0.25f}, {10, 0.5f}, {15, 1.f}, {30, 2.5f}, {45, 2.5f}})
    EXPECT_FLOAT_EQ(progressInColumns(goals, points), reach) << points;
  EXPECT_FLOAT_EQ(progressInColumns(Value::list({0, 10}), 0), 0.5f)
      << "Everybody has reached a threshold of 0.";
}

TEST_F(ActivityPages, RankingsShowIdsIfNamesAreSwitchedOff) {
  data().switches.updateStateByKey("rankPlayerNickShow", false);
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({endedActivityEntry(49)})));
  EXPECT_TRUE(waitForNode("Panel_rank/Text_name", "880100"));
}

TEST_F(ActivityPages, RankingsScrollToTopWhenSwitched) {
  for (const auto& [type, otherTab] : {std::pair(17, "Button_period"), {62, "Button_yesterday"}}) {
    ASSERT_TRUE(openCentre(kActivityCentre, Value::list({endedActivityEntry(type)})));
    auto& list = dynamic_cast<ListView&>(*findVisible("ListView_ranks"));
    list.jumpToPercent(100);
    press(otherTab);
    EXPECT_EQ(list.getPercent(), 0) << type;
    returnToLobby();
  }
}

}  // namespace
