// The button bars of the lobby: which buttons are visible, their positions and their red dots.
#include "engine/node/Label.h"
#include "engine/scene/Director.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/Hall.h"
#include "module/hall2/script/component/Bars.h"
#include "module/hall2/script/data/Data.h"
#include "module/hall2/script/data/OfferData.h"
#include "module/hall2/script/data/RedManager.h"
#include "module/hall2/script/data/SwitchData.h"
#include "test/StoreFixture.h"

namespace {

// Gives each test an empty scene to which it adds the bar it needs. The bars read the shared
// data(), so a test changes switches or player records there and then looks at the buttons of a
// bar that already exists.
class KitBars : public StoreFixture {
 protected:
  KitBars() {
    hall();  // loads its pictures and layouts
    director().replaceScene(make<Scene>());
    runFor(0.1);
    setClocks(0);
  }

  Node& scene() { return *director().getRunningScene(); }
  // A button without a red_dot node counts as one without a dot, just like a button whose dot is
  // hidden.
  static bool hasDot(const Node& button) {
    const Node* dot = button.findChild("red_dot");
    return dot && dot->isVisible();
  }
  static void turn(std::string_view key, bool on) { data().switches.updateStateByKey(key, on); }
};

TEST_F(KitBars, HiddenButtonLeavesNoGap) {
  Node& bar = createBottomBar(scene());
  // Both positions are read while all buttons are visible. Later the activity button must move to
  // the first one and then return to the second.
  const float rank = bar.child("btn_rank").getPositionX(),
              activity = bar.child("btn_activity").getPositionX();
  const auto login = [](int ranks) {  // the server's switches; the eleventh is for rankings
    Value functions = Value::list();
    // Counting starts at 1, so that i is the place of a switch in the server's list, not its
    // index.
    for (int i = 1; i <= 54; ++i) functions.push(i == 11 ? ranks : 1);
    data().switches.setFuncs(functions);
  };
  login(0);
  EXPECT_FALSE(bar.child("btn_rank").isVisible());
  EXPECT_EQ(bar.child("btn_activity").getPositionX(), rank);
  // A button needs both switches: this local one can't bring back what the server's list has
  // turned off.
  turn("btnRank", true);
  EXPECT_FALSE(bar.child("btn_rank").isVisible())
      << "A button that the server has switched off must stay hidden.";
  login(1);
  EXPECT_EQ(bar.child("btn_activity").getPositionX(), activity);

  Node& menu = bar.child("iv_more_bg");
  const Rect fullBox = menu.getBoundingBox();
  turn("btnShare", false);
  // The menu shrinks by the hidden button, but its left edge stays where it was.
  EXPECT_LT(menu.getBoundingBox().width, fullBox.width);
  EXPECT_EQ(menu.getBoundingBox().x, fullBox.x);
}

// The names of nodes in the left bar don't match their functions: btn_month opens the welfare.
TEST_F(KitBars, LeftBarButtonsFollowTheirSwitches) {
  Node& bar = createLeftBtns(scene());
  const float welfare = bar.child("btn_month").getPositionY();
  turn("btnRed", false);
  // The switch btnRed doesn't belong to the node btn_red, despite the names, so the button stays.
  EXPECT_TRUE(bar.child("btn_red").isVisible());
  turn("btnWelfare", false);
  EXPECT_FALSE(bar.child("btn_month").isVisible());
  EXPECT_EQ(bar.child("btn_vip_right").getPositionY(), welfare);
  EXPECT_FALSE(bar.child("iv_welfare_extend/btn_shareFriends").isVisible())
      << "This button must be visible only in the game.";
}

// A second tap 0.1 seconds after the first must not close the menu again, while a tap after
// another half second must. The pause at the start of the loop keeps the menus' taps apart.
TEST_F(KitBars, DoubleTapLeavesMenuOpen) {
  Node& left = createLeftBtns(scene());
  Node& bottom = createBottomBar(scene());
  const std::pair<Node&, Node&> menus[] = {
      {left.child("btn_month"), left.child("iv_welfare_extend")},
      {bottom.child("btn_more"), bottom.child("iv_more_bg")}};
  for (const auto& [button, menu] : menus) {
    runFor(0.5);
    tap(button);
    runFor(0.1);
    tap(button);
    EXPECT_TRUE(menu.isVisible()) << button.getName();
    runFor(0.5);
    tap(button);
    EXPECT_FALSE(menu.isVisible()) << button.getName();
  }
}

TEST_F(KitBars, OffersAreVisibleOnlyInTheirTime) {
  // The first offer ends after 1.5 seconds, within the run below. The gift has an hour left and no
  // start time, which counts as begun.
  data().player.setPlayer({{"limitTimeBuyInfo", {{"startTime", 0}, {"endTime", kNowMillis + 1500}}},
                           {"customGift", {{"endTime", kNowMillis + kMillisPerHour}}}});
  Node& bar = createTopBtns(scene());
  Node &buy = bar.child("btn_time_buy"), &gift = bar.child("btn_make_gift");
  EXPECT_TRUE(buy.isVisible());
  EXPECT_FALSE(bar.child("btn_seek_drogan").isVisible());
  EXPECT_EQ(gift.child<Label>("Image_time/Text_time").getText(), "01:00:00");
  const Vec2 previousPosition = gift.getPosition();
  runFor(3.5);
  EXPECT_FALSE(buy.isVisible());
  // The gift moves because the ended offer no longer takes up a place in the bar.
  EXPECT_NE(gift.getPosition(), previousPosition);
  EXPECT_EQ(gift.child<Label>("Image_time/Text_time").getText(), "00:59:57");

  // The bar isn't created again: it must notice the new record by itself.
  data().player.setPlayer(
      {{"sailingBaseInfo", {{"startTime", 0}, {"endTime", kNowMillis + kMillisPerHour}}}});
  EXPECT_TRUE(bar.child("btn_seek_drogan").isVisible())
      << "An offer that begins later must appear.";
  Value functions = Value::list();
  for (int i = 1; i <= 54; ++i) functions.push(i == 51 ? 0 : 1);
  // New switches make the buttons' visibility be decided again. That must neither hide the offer
  // that is running nor bring back the one whose time is over.
  data().switches.setFuncs(functions);  // a new login
  EXPECT_TRUE(bar.child("btn_seek_drogan").isVisible());
  EXPECT_FALSE(buy.isVisible()) << "The offer has ended, whatever the switches say.";
  data().player.setField("firstGift", "currBuyShopId", 100);
  EXPECT_EQ(bar.child<Label>("btn_one_yuan/Text_name").getText(), "周卡")
      << "The button must open the weekly card now.";
  OfferData::endOffer("sailingBaseInfo");
  EXPECT_FALSE(bar.child("btn_seek_drogan").isVisible()) << "The server has ended the offer early.";

  // The time is read again because the test has already run for some seconds. The offer begins in
  // 1.5 seconds, so it is hidden at first and visible after 2.
  const int64_t now = VQTimeUtil::getCurrentServerTime(), startTime = now + 1500;
  OfferData::reschedule("sailingBaseInfo",
                        {{"startTime", startTime}, {"endTime", startTime + kMillisPerHour}});
  EXPECT_FALSE(bar.child("btn_seek_drogan").isVisible());
  runFor(2);
  EXPECT_TRUE(bar.child("btn_seek_drogan").isVisible()) << "The offer must appear when it begins.";
  // The start is almost an hour ahead of the time that the test has reached. Only the "now" in the
  // record, equal to the start, makes the offer current.
  OfferData::reschedule("limitTimeBuyInfo", {{"startTime", startTime + kMillisPerHour},
                                             {"now", startTime + kMillisPerHour},
                                             {"endTime", startTime + 2 * kMillisPerHour}});
  EXPECT_TRUE(buy.isVisible()) << "The offer has begun by the server's clock.";
}

TEST_F(KitBars, RedDotsStayUntilSeen) {
  Node& bar = createLeftBtns(scene());
  Node &exchange = bar.child("btn_exchange_center"), &shop = bar.child("btn_red");
  EXPECT_TRUE(hasDot(shop));
  EXPECT_FALSE(hasDot(exchange));
  // The dot of the exchange depends on the player's gold, so it appears without a call to
  // redManager().
  data().player.setGrow(Grow::GOLD, 3000);
  EXPECT_TRUE(hasDot(exchange)) << "The player has enough to exchange something.";

  for (const char* key : {"btnExchangeCenter", "btnVipShop", "btnMonth"})
    redManager().markSeen(key);
  EXPECT_FALSE(hasDot(exchange));
  EXPECT_FALSE(hasDot(shop));
  // A new RedManager stands for a restart: it knows what was seen only if that was stored outside
  // the object.
  EXPECT_FALSE(RedManager().getRedStateWithKey("btnVipShop"))
      << "The red dot must not return after a restart on the same day.";
  // What was seen counts for one day, so 24 hours later the dot is due again.
  setClocks(24 * kMillisPerHour);
  EXPECT_TRUE(RedManager().getRedStateWithKey("btnVipShop"));

  // The key was already marked as seen above. A dot that is set explicitly after that is not
  // cleared by another look. The node that shows it is btn_vip_right, not btn_month.
  redManager().updateRedState("btnMonth", true);
  redManager().markSeen("btnMonth");
  EXPECT_TRUE(hasDot(bar.child("btn_vip_right")))
      << "A red dot that is set after the first look must stay until it is switched off.";
}

}  // namespace
