// Prize draws of activities that are shown by a running light: where it stops, how long it takes,
// and that the player sees what he has won even if he closes the page.
#include <cmath>

#include "module/game/def/Grow.h"
#include "test/ActivityFixture.h"

namespace {

// Replaces the test server's replies to draw requests, presses the page's buttons and checks
// lights, times, request counts and balances. The table test derives the number of laps from the
// time between the request and the prize window, then compares the lit lights with the prizes that
// the handler put into the reply. The other tests leave the page early, draw again too soon, or
// let the server omit, reorder or refuse something. Handlers must be set before the button is
// pressed, since they make the reply.
struct Draw {
  int type;
  const char *button, *request, *idsField;
  std::vector<int> won;             // the numbers of the prizes in the reply
  std::vector<size_t> stops;        // the lights that are on at the end, counted from 0
  double lapSeconds, otherSeconds;  // seconds: one round of the light, and everything else
};

// Lights count from 0, so prize 5 of type 29 is light 4. A prize won twice lights one light: {5,
// 1, 5} gives {0, 4}. Three prizes take 3.6 s where one takes 1.2 s. Rows without stops win a
// prize that has no light, so the window must open at once.
const Draw kDraws[] = {
    {29, "Button_get", "active_diamond_lottery", "lotteryIds", {5}, {4}, 1, 0.4 + 1.2},
    {29, "Button_get#2", "active_diamond_lottery", "lotteryIds", {5, 1, 5}, {0, 4}, 1, 0.4 + 3.6},
    {29, "Button_get", "active_diamond_lottery", "lotteryIds", {99}, {}, 1, 0},
    {31, "Button_get", "active_card_lottery_lottery", "lotteryId", {1}, {0}, 1, 1.2},
    {204, "Button_get#2", "active_card_lottery_lottery", "lotteryId", {10, 2}, {1, 9}, 1, 3.3},
    {35, "Image_ball", "active_divination_star", "receiveStarIds", {5}, {4}, 1.5, 1.2 + 1.2},
    {37, "Button_open", "active_privilege_bonus_pool_lottery", "lotteryId", {13}, {2}, 1.2, 1.8},
    {37, "Button_open", "active_privilege_bonus_pool_lottery", "lotteryId", {21}, {}, 1.2, 0},
};

// GoogleTest calls this to name the row in its messages.
void PrintTo(const Draw& draw, std::ostream* out) { *out << "type " << draw.type; }

// The TEST_F tests below share this fixture but have no parameter, so only the TEST_P test may
// call GetParam().
class ActivityDraws : public ActivityFixture, public testing::WithParamInterface<Draw> {
 protected:
  static void collect(const Node& node, std::vector<const Node*>& lights) {
    if (node.getName() == "Image_flash") lights.push_back(&node);
    // Hidden branches are skipped, but a light counts even while it is off. Otherwise the indexes
    // would shift with each light that goes out.
    for (const auto& child : node.getChildren())
      if (child->isVisible() || child->getName() == "Image_flash") collect(*child, lights);
  }
  // The page must be open. Indexes come in the order of the node tree, not in the order of the
  // prizes won.
  std::vector<size_t> litLights() const {
    std::vector<const Node*> lights;
    collect(*findVisible("Panel_page"), lights);
    std::vector<size_t> indexes;
    for (size_t i = 0; i < lights.size(); ++i)
      if (lights[i]->isVisible()) indexes.push_back(i);
    return indexes;
  }
  static bool isPrizeShown() {
    return hall().getView("CurrentAwardView") || hall().getView("VIPGoldPoolReward");
  }
};

TEST_P(ActivityDraws, LightStopsAtServersPrize) {
  const Draw& draw = GetParam();
  testServers->game.handlers[draw.request] = [&](const Value&, Value replies) {
    Value won = Value::list();
    for (const int prize : draw.won) won.push(prize);
    Value& reply = replies.at(replies.fields().front().name);
    // The field keeps the type that it has in the server's usual reply: a list gets all prizes, a
    // single number just the first.
    reply.set(draw.idsField, reply[draw.idsField].isList() ? won : won[0]);
    return replies;
  };
  ASSERT_TRUE(openCentre(centreOf(draw.type), Value::list({endedActivityEntry(draw.type)})));
  press(draw.button);
  // The clock starts when the request has reached the server, so the press itself isn't measured.
  ASSERT_TRUE(waitUntil([&] { return requestCount(draw.request) == 1; }));
  const double start = steadySeconds();
  ASSERT_TRUE(waitUntil([] { return isPrizeShown(); }, 20));
  const double laps = (steadySeconds() - start - draw.otherSeconds) / draw.lapSeconds;
  // The light must make 2 or 3 whole laps. If the window of the first row opens after 3.6 s, that
  // is (3.6 - 1.6) / 1 = 2 laps. A result of 2.4 is compared with 2 and fails, and 1.1 is also
  // compared with 2 and fails. Without a stop, 0 laps are expected.
  EXPECT_NEAR(laps, draw.stops.empty() ? 0 : std::clamp(std::round(laps), 2., 3.), 0.2);
  EXPECT_EQ(litLights(), draw.stops);
  EXPECT_EQ(takeErrors(), "");
}

// Types repeat in the table, so the index makes the names unique: 29_0, 29_1.
INSTANTIATE_TEST_SUITE_P(Pages, ActivityDraws, testing::ValuesIn(kDraws), [](const auto& row) {
  return std::to_string(row.param.type) + "_" + std::to_string(row.index);
});

// The player leaves before the reply or during the animation, and still sees his prizes.
TEST_F(ActivityDraws, PrizesAreShownAfterPageCloses) {
  // The reply lags, so a delay of 0.1 s ends before it arrives, and one of 2 s ends during the
  // animation.
  for (const auto& [type, button, delay] : {std::tuple(29, "Button_get#2", 0.1),
                                            {29, "Button_get#2", 2.},
                                            {12, "Button_start", 0.1},
                                            {12, "Button_start", 2.}}) {
    testServers->game.playerFacts = {{"charged", 200}};
    testServers->game.setLag(0.5, 0.5);
    ASSERT_TRUE(openCentre(kActivityCentre, Value::list({runningActivityEntry(type)})));
    press(button);
    runFor(delay);
    EXPECT_FALSE(isPrizeShown());
    hall().removeView("ActivityView");
    EXPECT_TRUE(waitUntil([] { return isPrizeShown(); }, 1));
    runFor(2);
    press("But_ok");
    // Long enough for the animation to have ended if it had gone on without its page, and to have
    // opened the window again.
    runFor(15);
    EXPECT_FALSE(isPrizeShown()) << "The prizes must be shown only once.";
  }
}

// The animation of ten draws is long. The player may leave early, but can't draw again meanwhile.
TEST_F(ActivityDraws, ClosingPageSkipsAnimation) {
  testServers->game.handlers["active_diamond_lottery"] = [](const Value&, Value replies) {
    replies.at("ACTIVE_DIAMOND_LOTTERY_ACKC")
        .set("lotteryIds", Value::list({1, 2, 3, 4, 5, 6, 7, 8, 9, 10}));
    return replies;
  };
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({endedActivityEntry(29)})));
  press("Button_get#2");
  // At 1.2 s for each prize, as in the table above, ten prizes take 12 s, so the animation is
  // still running.
  runFor(8);
  press("Button_get");
  runFor(0.5);
  EXPECT_EQ(requestCount("active_diamond_lottery"), 1);
  EXPECT_FALSE(isPrizeShown());
  press("ActivityView/Button_close");
  EXPECT_TRUE(waitUntil([] { return isPrizeShown(); }, 1));
}

// A server that omits zeros doesn't send how many draws are left after the last one.
TEST_F(ActivityDraws, MissingCountAfterLastDrawIsZero) {
  const struct {
    int type;
    const char *info, *draw, *countField;  // requests, and the field with the number of draws left
    int cost;
    const char *button, *node, *text;
  } kCases[] = {{18, "active_deep_sea_snatch", "active_deep_sea_snatch_lottery", "lotteryCount", 1,
                 "Button_draw1", "Text_left", "0"},
                {19, "active_parvenu", "active_parvenu_lottery", "lotteryCount", 1, "Button_start",
                 "Panel_reset", "*"},
                {22, "active_egg_info", "active_egg_lottery", "lotteryCount", 1, "Button_one",
                 "Text_hammers", "0"},
                {23, "active_fight_fish_info", "active_fight_fish_lottery", "fishPoint", 10,
                 "Image_startDuel", "Text_fightingPoint", "0"},
                {26, "active_revelry_night_info", "active_revelry_night_fire", "hasFireworks", 10,
                 "But_show1", "Text_yanHuaCount", "0"},
                {58, "active_gem_maze", "active_gem_maze_lottery", "lotteryCount", 1,
                 "Button_start", "Panel_reset", "*"},
                {203, "active_noob", "active_noob_lottery", "lotteryCount", 1, "Button_start",
                 "Panel_reset", "*"}};
  testServers->game.setMood("no-zeros");
  for (const auto& row : kCases) {
    SCOPED_TRACE(row.draw);
    // Enough for exactly one draw. Both handlers share this variable, so a request for the page
    // after the draw gets 0 as well.
    int balance = row.cost;
    testServers->game.handlers[row.info] = [&](const Value&, Value replies) {
      replies.at(replies.fields().front().name).set(row.countField, balance);
      return replies;
    };
    testServers->game.handlers[row.draw] = [&](const Value&, Value replies) {
      balance = 0;
      // The field is missing from the reply instead of being 0. A page that kept its old number
      // would still show 10 fish points for type 23.
      replies.at(replies.fields().front().name).erase(row.countField);
      return replies;
    };
    ASSERT_TRUE(openCentre(centreOf(row.type), Value::list({runningActivityEntry(row.type)})));
    press(row.button);
    EXPECT_TRUE(waitForNode(row.node, row.text, 20));
    returnToLobby();
    // Leaving a page can open the prize window. It is closed here so that it doesn't cover the
    // next row's page.
    if (waitUntil([] { return isPrizeShown(); }, 1)) press("But_ok");
  }
}

// Ten draws cost 90 diamonds and win 20. The total must be right whenever the server sends it.
TEST_F(ActivityDraws, PrizeMayBeInCurrencyOfPrice) {
  testServers->game.handlers["active_diamond_lottery"] =
      testServers->game.withInventoryUpdate([this](const Value&, Value replies) {
        // The net change is -70, so the three rounds end at 930, 860 and 790. If the client added
        // the prize to a total that already contains it, the first round would show 950.
        serverInventory()[Grow::DIAMOND] += 20 - 90;
        replies.at("ACTIVE_DIAMOND_LOTTERY_ACKC")
            .merge({{"awardItemIds", Value::list({Grow::DIAMOND})},
                    {"awardItemNums", Value::list({20})}});
        return replies;
      });
  serverInventory()[Grow::DIAMOND] = 1000;
  // The client must start from the same 1000 as the server's inventory, or the two counts couldn't
  // agree later.
  pushFromServer("PUSH_UPDATE_GROW_ACKC",
                 {{"growList", Value::list({{{"growId", Grow::DIAMOND}, {"value", 1000}}})}});
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({runningActivityEntry(29)})));
  for (const char* mood : {"", "totals-first", "totals-never"}) {
    testServers->game.setMood(mood);
    const int64_t previousDiamonds = data().player.count(Grow::DIAMOND);
    press("Button_get#2");
    ASSERT_TRUE(waitUntil([] { return isPrizeShown(); }, 20)) << mood;
    EXPECT_EQ(data().player.count(Grow::DIAMOND), previousDiamonds - 90 + 20) << mood;
    runFor(2);
    press("But_ok");
    runFor(2);
  }
}

// A refused draw costs nothing and doesn't change the page.
TEST_F(ActivityDraws, RefusedDrawChangesNothing) {
  setServerReply("active_divination_star", "ACTIVE_DIVINATION_STAR_ACKC", {{"resultId", 3}});
  ASSERT_TRUE(openCentre(kActivityCentre, Value::list({endedActivityEntry(35)})));
  press("Image_ball");
  EXPECT_TRUE(waitForTip("次数不足"));
  EXPECT_TRUE(waitForNode("Image_ball", "1次"));
  runFor(3);
  press("Image_ball");
  runFor(0.5);
  // The second press must reach the server too: a refused draw must not keep the page locked as a
  // running animation does.
  EXPECT_EQ(requestCount("active_divination_star"), 2);
}

}  // namespace
