// The activity centre and the newcomer centre: every page that is registered opens, and all there
// is in it is pressed, twice. A page is covered by its row.
#include "test/ActivityStage.h"

namespace {

using ActivityPages = ActivityStage;

class EveryActivity : public ActivityStage, public testing::WithParamInterface<int> {};

TEST_P(EveryActivity, OpensAndAnswersEveryButton) {
  const int type = GetParam();
  for (size_t nth = 0;; ++nth) {
    Node* centre = open(centreOf(type), Value::list({entry(type)}));
    ASSERT_TRUE(centre);
    Node& page = *findVisible("Panel_page");
    ASSERT_EQ(page.getChildren().size(), 1);
    const std::vector<Node*> things = tappable(page);
    const bool isPressed = nth < things.size();
    for (int times = 0; times < 2 && isPressed; ++times) {
      const auto now = tappable(page);
      if (nth < now.size()) tap(*now[nth]);
      pass(0.3);
      if (hall().getView(centreOf(type).view) != centre) break;  // it led elsewhere
    }
    EXPECT_EQ(takeErrors(), "") << "button " << nth;
    closeAll();
    if (!isPressed) break;
  }
}

INSTANTIATE_TEST_SUITE_P(Pages, EveryActivity, testing::ValuesIn(activityTypes()),
                         [](const auto& type) { return std::to_string(type.param); });

TEST_F(ActivityPages, TypesWithoutAPageDoNoHarm) {
  ASSERT_TRUE(open(kActivities, Value::list({entry(13), entry(1, 8)})));
  press("Button_item#2");
  EXPECT_TRUE(sees("Value_list"));
  press("Button_item");
  EXPECT_EQ(takeErrors(), "");
}

// Both funds ask the same: who switches meanwhile gets his own rows.
TEST_F(ActivityPages, ReplyBelongsToItsEntry) {
  ASSERT_TRUE(open(kNewcomers, Value::list({entry(202), entry(214), entry(201, 8)})));
  peer->game.setLag(0.5, 0.5);
  press("Button_item#2");
  press("Button_item#3");
  push("ACTIVE_HAPPY_GROWTH_FUND_ACKC", {{"activityType", 214}, {"fundTypes", Value::list()}});
  EXPECT_TRUE(sees("CZJJ/Text_des", "达到10炮倍"));
  EXPECT_FALSE(findVisible("DDJJ"));
}

TEST_F(ActivityPages, RedDotsFollowWhatCanBeTaken) {
  ASSERT_TRUE(open(kActivities, Value::list({entry(1), entry(1, 8)})));
  EXPECT_EQ(data().activeData.getEntries()[0]["redPoint"], 1);
  EXPECT_NE(data().activeData.getEntries()[1]["redPoint"], 1) << "another entry of that type";
  EXPECT_TRUE(redManager().getRedStateWithKey("btnActivity"));
  push("ACTIVE_PUSH_MODULE_TYPE_RED_ACKC", {{"module", 3}, {"activityType", 207}});
  EXPECT_FALSE(redManager().getRedStateWithKey("btnNewPlayerAct")) << "nobody lists that type";
}

// A show takes no taps for as long as it names, and a later one has its own end.
TEST_F(ActivityPages, ShowsHoldTheWindow) {
  auto* centre =
      dynamic_cast<ActivityCentre*>(open(kActivities, Value::list({entry(1), entry(14)})));
  ASSERT_TRUE(centre);
  centre->hold(1);
  pass(0.5);
  centre->hold(2);
  pass(1);
  press("Button_item#2");
  EXPECT_TRUE(says("点击太快了！"));
  EXPECT_TRUE(findVisible("Value_list"));
  pass(1.2);
  press("Button_item#2");
  EXPECT_TRUE(sees("Panel_packs"));
}

// What has been bought is asked for again, though the last reply is still fresh.
TEST_F(ActivityPages, PurchaseAsksAgain) {
  ASSERT_TRUE(open(kActivities, Value::list({entry(14), entry(1)})));
  press("Button_item#2");
  pass(0.3);
  press("Button_item");
  pass(0.3);
  EXPECT_EQ(peer->game.asked["active_discount_gift"], 1) << "opened again within 15 s";
  push("CHARGE_NOTIFY_ACKC", {{"shopId", 8003}, {"buyCount", 1}});
  EXPECT_EQ(peer->game.asked["active_discount_gift"], 2);
}

}  // namespace
