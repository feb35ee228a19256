// The activity centre and the newcomer centre: every page that is registered opens, and all there
// is in it is pressed, twice. A page is covered by its row.
#include "module/hall2/script/views/ActiveViews/ActivityCentre.h"
#include "module/hall2/script/views/ActiveViews/ActivityPage.h"
#include "test/HallStage.h"

namespace {

struct Centre {
  const char *opener, *view, *request, *list;
};
constexpr Centre kActivities{"showActivity", "ActivityView", "ACTIVITY_INFO_ACKC", "activityInfo"},
    kNewcomers{"showNewerTopicView", "NewerTopic.NewerTopicMain", "ACTIVITY_NOVICE_INFO_ACKC",
               "activityNoviceInfo"};
const Centre& centreOf(int type) { return type > 200 ? kNewcomers : kActivities; }

class ActivityPages : public HallStage {
 protected:
  // The centre lists these and shows the first.
  Node* open(const Centre& centre, const Value& entries) {
    listed_ = entries;
    peer->game.rules[&centre == &kActivities ? "activity_info" : "activity_novice_info"] =
        [this, &centre](const Value&, const Value&) -> Value {
      return {{centre.request, {{centre.list, listed_}}}};
    };
    hall().open(centre.opener);
    pass(1);
    return hall().getView(centre.view);
  }
  static Value entry(int type, int id = 7) {
    Value entry{{"id", id}, {"type", type}, {"starttime", 0}, {"endtime", 86400000}};
    if (&centreOf(type) == &kActivities) entry.set("tableType", 1);
    return entry;
  }
  void closeAll() {
    hall().replaceScene("HallView");
    pass(0.3);
  }

  Value listed_;
};

TEST_F(ActivityPages, OpenAndAnswerEveryButton) {
  for (const int type : activityTypes()) {
    SCOPED_TRACE(type);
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
}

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
