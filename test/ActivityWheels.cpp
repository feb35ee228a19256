// Wheels, boards and reels: they stop at the prize that the server has drawn, after the intended
// time. Then the prize is counted and shown.
#include <cmath>

#include "engine/core/Text.h"
#include "engine/file/Json.h"
#include "module/game/def/Grow.h"
#include "test/ActivityFixture.h"

namespace {

// One case of StopAtServersPrize. The type and the prize together name the test, so no two rows
// may share both.
struct Draw {
  int type;
  const char *lottery, *fields;  // the request, and fields of its reply
  const char* board;
  // The tag of the cell that must be lit last. It must be above 0, because litPrize() returns 0
  // for "none".
  int prize;
  double minSeconds, maxSeconds;  // how long the animation takes, in seconds
  // In degrees, from 0 to below 360. Rows without it expect that the board itself ends unrotated.
  float angle = 0;                // of a wheel at the end
};

// The angle depends on the page as well as on the prize: prize 1 ends at 22.5 for type 12, but at
// 337.5 for type 19.
const Draw kDraws[] = {
    {3, "active_turntablelottery_roll", R"({"orderId": 3})", "Panel_ring", 3, 5.1, 5.3},
    {3, "active_turntablelottery_roll", R"({"orderId": 10})", "Panel_ring", 10, 5.5, 5.7},
    {12, "active_dragon_king_gift_lottery", R"({"lotteryId": 21})", "Panel_wheel", 1, 6.9, 7.1,
     22.5},
    {12, "active_dragon_king_gift_lottery", R"({"lotteryId": 28})", "Panel_wheel", 8, 6.9, 7.1,
     67.5},
    {18, "active_deep_sea_snatch_lottery", R"({"lotteryId": [5], "lotteryScore": 7})",
     "Panel_wheel", 5, 5, 5.2, 157.5},
    {19, "active_parvenu_lottery", R"({"lotteryId": 1})", "Panel_wheel", 1, 6.9, 7.1, 337.5},
    {203, "active_noob_lottery", R"({"lotteryId": 8})", "Panel_wheel", 8, 6.9, 7.1, 22.5},
    {58, "active_gem_maze_lottery", R"({"lotteryId": 1})", "Panel_maze", 1, 3.7, 5.5},
    {58, "active_gem_maze_lottery", R"({"lotteryId": 8})", "Panel_maze", 8, 4.4, 6.2},
};

class ActivityWheels : public ActivityFixture, public testing::WithParamInterface<Draw> {
 protected:
  // Merges the fields into the first record of the usual reply and keeps the others. Call it
  // before the request is sent.
  void changeReply(const char* request, const char* fields) {
    testServers->game.handlers[request] = [changes = parseJson(fields, "given")](const Value&,
                                                                                 Value replies) {
      replies.at(replies.fields().front().name).merge(changes);
      return replies;
    };
  }
  // Searches the whole tree below the node, since a board may stand still while only its children
  // run actions.
  static bool isMoving(const Node& node) {
    const auto isChildMoving = [](const Ref<Node>& child) { return isMoving(*child); };
    return node.actionCount() > 0 || std::ranges::any_of(node.getChildren(), isChildMoving);
  }
  static int litPrize(const Node& board) {
    int litTag = 0;
    // The tag is tested first, so children without a positive tag need no Image_light. If several
    // cells are lit, the last one counts.
    for (const auto& cell : board.getChildren())
      if (cell->getTag() > 0 && cell->child("Image_light").isVisible()) litTag = cell->getTag();
    return litTag;
  }
};

TEST_P(ActivityWheels, StopAtServersPrize) {
  const Draw& draw = GetParam();
  changeReply(draw.lottery, draw.fields);
  ASSERT_TRUE(openCentre(centreOf(draw.type), Value::list({runningActivityEntry(draw.type)})));
  ASSERT_TRUE(waitForNode(draw.board));
  const Node& board = *findVisible(draw.board);
  press("Button_start");
  // Without this wait, the next one could end at once, before the reply has started the animation.
  ASSERT_TRUE(waitUntil([&] { return isMoving(board); }, 3));
  const double start = steadySeconds();
  int lastLitPrize = 0;
  ASSERT_TRUE(waitUntil([&] {
    // Keeps the last lit cell even if its light is out at the end: after 2, 3, 0 the result is 3.
    // It is read before isMoving(), so the final state counts too.
    if (const int prize = litPrize(board)) lastLitPrize = prize;
    return !isMoving(board);
  }));
  const double seconds = steadySeconds() - start;
  EXPECT_EQ(lastLitPrize, draw.prize);
  EXPECT_GE(seconds, draw.minSeconds);
  EXPECT_LE(seconds, draw.maxSeconds);
  // Drops full turns and makes small negative angles positive: 1822.5 becomes 22.5, and -22.5
  // becomes 337.5.
  EXPECT_NEAR(std::fmod(board.getRotation() + 360, 360), draw.angle, 0.01);
  EXPECT_EQ(takeErrors(), "");
}

// Gives names such as 12_8. GoogleTest accepts only letters, digits and underscores here.
INSTANTIATE_TEST_SUITE_P(Pages, ActivityWheels, testing::ValuesIn(kDraws), [](const auto& row) {
  return std::to_string(row.param.type) + "_" + std::to_string(row.param.prize);
});

// Won gold is displayed when the reels stop, or immediately if the player leaves.
TEST_F(ActivityWheels, GoldIsDisplayedAfterAnimation) {
  const auto gold = [] { return data().player.displayedCount(Grow::GOLD); };
  ASSERT_TRUE(
      openCentre(kActivityCentre, Value::list({runningActivityEntry(5), runningActivityEntry(1)})));
  const int64_t previousGold = gold();
  press("Button_start");
  runFor(8);
  // The draw is already won on the server, but showing the gold now would reveal the result early.
  EXPECT_EQ(gold(), previousGold);
  EXPECT_TRUE(waitForNode("CurrentAwardView", "*", 2));
  EXPECT_EQ(gold(), previousGold + 60000);
  runFor(1.2);
  press("But_ok");
  runFor(0.5);
  press("Button_start");
  runFor(8);
  // Opens the other activity while the prize of the second draw is still to be shown. Its 60000
  // must be added at once, which makes 120000 with the first draw.
  press("Button_item#2");
  EXPECT_EQ(gold(), previousGold + 120000);
  EXPECT_TRUE(waitForNode("CurrentAwardView"));
}

TEST_F(ActivityWheels, PrizesAreShownAfterReconnection) {
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({runningActivityEntry(5)})));
  press("Button_start");
  runFor(5);
  testServers->game.stop();
  // Now 13 seconds have passed since the press. With a connection the prize would be visible by
  // then: the test above sees it within 10.
  runFor(8);
  EXPECT_FALSE(hall().getView("CurrentAwardView"))
      << "The reconnection screen would cover the prizes.";
  testServers->game.start();
  EXPECT_TRUE(waitForNode("CurrentAwardView", "*", 5));
}

TEST_F(ActivityWheels, RefusedDrawRequestsPageAgain) {
  changeReply("active_dragon_king_gift_lottery", R"({"resultId": 3})");
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({runningActivityEntry(12)})));
  press("Button_start");
  EXPECT_TRUE(waitForTip("您已经抽过该类型的奖励"));
  runFor(0.5);
  // The first request came from opening the page, the second from the refusal.
  EXPECT_EQ(requestCount("active_dragon_king_gift"), 2);
}

TEST_F(ActivityWheels, PhysicalPrizeShowsTipAboutMail) {
  // The two lists belong together by index: one piece of item 5000.
  changeReply("active_deep_sea_snatch_lottery", R"({"growId": [5000], "growValue": [1]})");
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({runningActivityEntry(18)})));
  press("Button_start");
  ASSERT_TRUE(waitForNode("CurrentAwardView", "*", 9));
  runFor(1.2);
  press("But_ok");
  // The tip is expected only after the prize view has been confirmed.
  EXPECT_TRUE(waitForTip("实物奖励请到邮件里面领取填写信息！"));
}

}  // namespace
