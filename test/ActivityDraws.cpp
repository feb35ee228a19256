// Draws that a running light shows: where it stops for what the server has drawn, how long it
// takes, and that the player hears of what he won whatever becomes of the page.
#include <cmath>

#include "test/ActivityStage.h"

namespace {

struct Draw {
  int type;
  const char *button, *request, *field;
  std::vector<int> won;       // the numbers of the prizes
  std::vector<size_t> stops;  // lit in the end, from 0
  double lap, rest;           // seconds of one time round, and of all that is not
};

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

void PrintTo(const Draw& draw, std::ostream* out) { *out << "type " << draw.type; }

class ActivityDraws : public ActivityStage, public testing::WithParamInterface<Draw> {
 protected:
  static void collect(const Node& node, std::vector<const Node*>& lights) {
    if (node.getName() == "Image_flash") lights.push_back(&node);
    for (const auto& child : node.getChildren())
      if (child->isVisible() || child->getName() == "Image_flash") collect(*child, lights);
  }
  std::vector<size_t> lit() const {
    std::vector<const Node*> lights;
    collect(*findVisible("Panel_page"), lights);
    std::vector<size_t> places;
    for (size_t i = 0; i < lights.size(); ++i)
      if (lights[i]->isVisible()) places.push_back(i);
    return places;
  }
  static bool isTold() {
    return hall().getView("CurrentAwardView") || hall().getView("VIPGoldPoolReward");
  }
};

TEST_P(ActivityDraws, StopWhereTheServerSays) {
  const Draw& draw = GetParam();
  peer->game.rules[draw.request] = [&](const Value&, Value replies) {
    Value won = Value::list();
    for (const int prize : draw.won) won.push(prize);
    Value& reply = replies.at(replies.fields().front().name);
    reply.set(draw.field, reply[draw.field].isList() ? won : won[0]);
    return replies;
  };
  ASSERT_TRUE(open(centreOf(draw.type), Value::list({entry(draw.type)})));
  press(draw.button);
  ASSERT_TRUE(until([&] { return asked(draw.request) == 1; }));
  const double start = steadySeconds();
  ASSERT_TRUE(until([] { return isTold(); }, 20));
  const double laps = (steadySeconds() - start - draw.rest) / draw.lap;
  EXPECT_NEAR(laps, draw.stops.empty() ? 0 : std::clamp(std::round(laps), 2., 3.), 0.2);
  EXPECT_EQ(lit(), draw.stops);
  EXPECT_EQ(takeErrors(), "");
}

INSTANTIATE_TEST_SUITE_P(Pages, ActivityDraws, testing::ValuesIn(kDraws), [](const auto& row) {
  return std::to_string(row.param.type) + "_" + std::to_string(row.index);
});

// Left before the reply or during the show, the page takes nothing of it along.
TEST_F(ActivityDraws, AreToldThoughThePageHasGone) {
  for (const auto& [type, button, after] : {std::tuple(29, "Button_get#2", 0.1),
                                            {29, "Button_get#2", 2.},
                                            {12, "Button_start", 0.1},
                                            {12, "Button_start", 2.}}) {
    peer->game.facts = Value::record();
    peer->game.setLag(0.5, 0.5);
    ASSERT_TRUE(open(kActivities, Value::list({running(type)})));
    press(button);
    pass(after);
    EXPECT_FALSE(isTold());
    hall().removeView("ActivityView");
    EXPECT_TRUE(until([] { return isTold(); }, 1));
    pass(2);
    press("But_ok");
    pass(15);
    EXPECT_FALSE(isTold()) << "once";
  }
}

// Ten draws take a while to look at. Nobody has to, but nobody draws again meanwhile either.
TEST_F(ActivityDraws, CanBeLeftEarly) {
  peer->game.rules["active_diamond_lottery"] = [](const Value&, Value replies) {
    replies.at("ACTIVE_DIAMOND_LOTTERY_ACKC")
        .set("lotteryIds", Value::list({1, 2, 3, 4, 5, 6, 7, 8, 9, 10}));
    return replies;
  };
  ASSERT_TRUE(open(kActivities, Value::list({entry(29)})));
  press("Button_get#2");
  pass(8);
  press("Button_get");
  pass(0.5);
  EXPECT_EQ(asked("active_diamond_lottery"), 1);
  EXPECT_FALSE(isTold());
  press("ActivityView/Button_close");
  EXPECT_TRUE(until([] { return isTold(); }, 1));
}

// What is refused costs nothing and leaves the page as it was.
TEST_F(ActivityDraws, CanBeRefused) {
  peer->game.rules["active_divination_star"] = [this](const Value&, const Value&) -> Value {
    peer->game.facts = Value::record();
    return {{"ACTIVE_DIVINATION_STAR_ACKC", {{"resultId", 3}}}};
  };
  ASSERT_TRUE(open(kActivities, Value::list({entry(35)})));
  press("Image_ball");
  EXPECT_TRUE(says("次数不足"));
  EXPECT_TRUE(sees("Image_ball", "1次"));
  pass(3);
  press("Image_ball");
  pass(0.5);
  EXPECT_EQ(asked("active_divination_star"), 2);
}

}  // namespace
