// The buttons and offers in a room: the next cannon level, the lottery of gold fish, gift packs.
#include "module/game/data/PlayerSettings.h"
#include "module/game/def/Grow.h"
#include "module/kelpora/script/data/KelporaGiftBtnDatas.h"
#include "module/kelpora/script/data/Zones.h"
#include "module/kelpora/script/guns/Unlock.h"
#include "module/kelpora/script/hud/Jackpot.h"
#include "module/kelpora/script/offers/Offers.h"
#include "module/kelpora/script/room/HudEdges.h"
#include "module/kelpora/script/unopened/BroadcastLine.h"
#include "module/kelpora/script/unopened/LotteryBox.h"
#include "module/kelpora/script/zones/nvwa/SecretSea.h"
#include "test/RoomFixture.h"
#include "test/TablesFixture.h"

namespace {

using Growth = TablesFixture;

// These tests check the rules for growth and rewards and what the room shows of them. The Growth
// tests set item counts or lottery points and call the rules directly, without a room. The Hud
// tests open a room, mostly send it server messages or change the player's store, let time pass
// with runFor() where something must close, move or expire, and then read records, counts or
// visibility. The lottery's points are set through free functions and not through a room, so a
// test that needs them sets them first.
TEST_F(Growth, NextCannonLevelCanBePaidInThreeWays) {
  // Going from 30 to 35 takes 10 stars. With 4 stars, the 6 missing ones cost 6 diamonds, and
  // stones don't help. Going from 10000 to 12000 takes 80 stones. With 75, the 5 missing ones cost
  // 100 fragments, so 99 fragments are too few. The extra cost is reported even if it can't be
  // paid.
  const struct {
    int level;
    int64_t stars, stones, fragments;
    int nextLevel;
    int64_t extra;
    int verdict;
  } cases[] = {{30, 10, 0, 0, 35, 0, UnlockPlan::ByItems},
               {30, 4, 99, 0, 35, 6, UnlockPlan::ByDiamonds},
               {33, 4, 0, 0, 35, 6, UnlockPlan::ByDiamonds},  // 33 isn't in the table of levels
               {10000, 999, 80, 0, 12000, 0, UnlockPlan::ByItems},
               {10000, 0, 75, 100, 12000, 100, UnlockPlan::ByFragments},
               {10000, 0, 75, 99, 12000, 100, UnlockPlan::Unaffordable}};
  for (const auto& c : cases) {
    // All four counts are set each time, so that nothing is left over from the previous case.
    setItemCounts({{Grow::KELPORA_GROW_GUNMAX, c.level},
                   {Grow::KVOR_OCEAN_STAR_ID, c.stars},
                   {Grow::SEA_EAGLE_STONE, c.stones},
                   {Grow::SEA_STONE_FRAGMENTS, c.fragments}});
    const UnlockPlan plan = nextUnlock();
    EXPECT_EQ(plan.nextLevel.level, c.nextLevel);
    EXPECT_EQ(plan.replacementCost, c.extra) << c.level;
    EXPECT_EQ(plan.payment, c.verdict) << c.level;
  }
  setItemCounts({{Grow::KELPORA_GROW_GUNMAX, 100000}});
  EXPECT_TRUE(hasAllCannonLevels());
}

TEST_F(Growth, LotteryGradeDependsOnFishAndCredits) {
  // A grade needs both enough fish and enough points: 5 fish with 9999 points, or 4 fish with
  // 10000, still give grade 0.
  const struct {
    int64_t fish, credits;
    int grade;
  } cases[] = {{0, 0, 0}, {5, 9999, 0}, {5, 10000, 1}, {4, 10000, 0}, {5, 2'000'000, 5}};
  for (const auto& c : cases) {
    jackpot::setFishCountAndPoints(c.fish, c.credits);
    EXPECT_EQ(jackpot::reachedGradeId(), c.grade) << c.credits;
  }
  // Values above the limits are cut to 5 fish and 2'000'000 points.
  jackpot::setFishCountAndPoints(6, 2'000'001);
  EXPECT_EQ(jackpot::caughtFishCount(), 5);
  EXPECT_EQ(jackpot::lotteryPoints(), 2'000'000);
}

using Hud = RoomFixture;

TEST_F(Hud, LotteryPaysOnce) {
  Room& room = openRoomFromSeat(0);
  // All seats start with the same gold, so this amount serves for seat 1 as well.
  const int64_t previousGold = room.ownSeat()->purse().amount();
  jackpot::setFishCountAndPoints(5, 1000);
  const Value won{{"lotterId", 1}, {"awardGrowId", Grow::GOLD}, {"awardGrowCnt", 2000}};
  // The other seat comes first: its win must leave the player's 5 fish alone. The player's own win
  // then resets them to 0.
  for (const int seat : {1, 0}) {
    Value reply = won;
    reply.set("seat", seat);
    sendToRooms("fish_lotter", reply);
    EXPECT_EQ(jackpot::caughtFishCount(), seat ? 5 : 0);
    EXPECT_EQ(room.seat(seat)->purse().amount(), previousGold + 2000);
  }
  // The shown amount may lag behind the balance. Once it has caught up, it must include the 2000
  // coins once, not twice.
  runFor(1);
  EXPECT_EQ(room.ownSeat()->purse().shownAmount(), previousGold + 2000);
  // After a refusal, the server's numbers replace the local ones.
  sendToRooms("fish_lotter_fail", {{"seat", 0}, {"fishNum", 3}, {"credits", 70}, {"failId", 1}});
  EXPECT_EQ(jackpot::lotteryPoints(), 70);
}

TEST_F(Hud, LimitedGiftWaitsForGuideOfItsZone) {
  Room& room = openRoomFromSeat(0, 2);
  const Value offer{{"open", true},
                    {"popup", true},
                    {"zoneId", 2},
                    {"shopInfo", {{"shopId", 5601}, {"endTime", kNowMillis + 60'000}}}};
  const PlayerSetting<int> guide{room.zone.guideSettingName.c_str()};
  // The guide hasn't been completed yet, so the popup must not open a window, not even a waiting
  // one.
  sendToRooms("fish_limit_gift_info", offer);
  EXPECT_EQ(room.roomData.offerButtonData->promotedButtons().back().endTime, kNowMillis + 60'000);
  EXPECT_TRUE(room.roomData.waitingWindows.empty());
  EXPECT_TRUE(room.roomData.offerButtonData->packRecords["fishlimit"])
      << "The button must still show the gift.";
  // From here on the guide counts as done for this player, so the zone decides whether the window
  // may come.
  guide.set(data().player.getPlayerId(), 1);
  // A copy of the offer that differs in the zone alone. The room is in zone 2, so this one must
  // not open a window.
  Value elsewhere = offer;
  elsewhere.set("zoneId", 3);
  sendToRooms("fish_limit_gift_info", elsewhere);
  EXPECT_TRUE(room.roomData.waitingWindows.empty());
  sendToRooms("fish_limit_gift_info", offer);
  EXPECT_EQ(room.roomData.waitingWindows.size(), 1u);
  // Closing the offer must also remove the record behind its button.
  sendToRooms("fish_limit_gift_info", {{"open", false}});
  EXPECT_FALSE(room.roomData.offerButtonData->packRecords["fishlimit"]);
}

TEST_F(Hud, BossGiftHasButtonUntilItEnds) {
  Room& room = openRoomFromSeat(0, 2);
  // Reads the last promoted button, so there must be at least one when this is called.
  const auto ends = [&] { return room.roomData.offerButtonData->promotedButtons().back().endTime; };
  sendToRooms("fish_boss_fatwa_info", {{"shopId", 1}, {"bossFatwaTime", kNowMillis + 5'000}});
  EXPECT_EQ(ends(), kNowMillis + 5'000);
  EXPECT_TRUE(Parts(room).findAll("btnZJL").size());
  // The gift ends after 5 s, so 7 s are enough for its button to disappear.
  runFor(7);
  EXPECT_TRUE(Parts(room).findAll("btnZJL").empty());

  const auto folded = [&] { return room.roomData.offerButtonData->packButtons(room.zone).size(); };
  sendToRooms("fish_power_gift_info", {{"shopId", 2}, {"endTime", kNowMillis + 60'000}});
  // The time counts from the start of the test, of which 7 s have passed, so this gift has 5 s
  // left. After the next 7 s it is over, while the other one, with 60 s, remains.
  sendToRooms("fish_boss_fatwa_info", {{"shopId", 1}, {"bossFatwaTime", kNowMillis + 12'000}});
  EXPECT_EQ(folded(), 2u) << "The zone has a gift of its own, too.";
  runFor(7);
  EXPECT_EQ(folded(), 1u);
}

TEST_F(Hud, UnlockBarShowsHighLevelWhenItCanBePaid) {
  Room& room = openRoomFromSeat(0, 4);
  PlayerStore& player = data().player;
  const Node& bar = Parts(room).part("UnlockBar/Panel_bar");
  room.roomData.maxCannonLevel = 10000;  // so the bar closes by itself
  player.setGrow(Grow::SEA_EAGLE_STONE, 0);
  player.setGrow(Grow::KELPORA_GROW_GUNMAX, 10000);
  // Gives the bar time to close after the change of level, so that the checks below start with a
  // hidden bar.
  runFor(4);
  // One stone short of the 80 that the next level costs.
  player.setGrow(Grow::SEA_EAGLE_STONE, 79);
  runFor(0.5);
  EXPECT_FALSE(bar.isVisible());
  player.setGrow(Grow::SEA_EAGLE_STONE, 80);
  runFor(0.5);
  EXPECT_TRUE(bar.isVisible());
  // The bar must be closed again before the stars arrive, or its visibility would prove nothing.
  runFor(3);
  player.setGrow(Grow::KVOR_OCEAN_STAR_ID, 500);
  runFor(0.5);
  EXPECT_FALSE(bar.isVisible()) << "Only the lower levels cost stars.";

  bool seemsPaid = false;
  // The handler runs in the middle of the update. If the level were stored before the stones, it
  // would see the new level together with the 80 stones that were just spent.
  player.changed.connect(&room, [&](int id) {
    if (id == Grow::KELPORA_GROW_GUNMAX) seemsPaid = nextUnlock().canPayWithoutDiamonds();
  });
  sendToRooms("fish_cannon_upgrade", {{"seat", 0}, {"level", 12000}, {"seaKingStone", 0}});
  EXPECT_FALSE(seemsPaid) << "Stones that were spent must not count for the next level.";
}

TEST_F(Hud, RefusedKingCardIsKept) {
  openRoomFromSeat(0, 4);
  data().player.setGrow(Grow::FlowerFruitPai_Wang, 3);
  sendToRooms("kvor_eliminate_use_take_all_card_fail",
              receivedRecord("KVOR_ELIMINATE_USE_TAKE_ALL_CARD_FAIL_ACKC", {{"failId", 1}}));
  // A refusal must not touch the cards, whereas the success below takes all three, although its
  // message gives no count.
  EXPECT_EQ(data().player.count(Grow::FlowerFruitPai_Wang), 3);
  sendToRooms("kvor_eliminate_use_take_all_card",
              receivedRecord("KVOR_ELIMINATE_USE_TAKE_ALL_CARD_ACKC", {{"seat", 0}}));
  EXPECT_EQ(data().player.count(Grow::FlowerFruitPai_Wang), 0) << "The card has been played.";
}

TEST_F(Hud, LotteryCardsLineUpAndLeave) {
  Room& room = openRoomFromSeat(0);
  auto& box = room.addChild(make<LotteryBox>());
  // Removing from an empty box must do nothing.
  box.recycleTopCard();  // there is no card yet
  box.pushCard({26, 28, 27});
  box.pushCard({30});
  runFor(2);
  EXPECT_EQ(box.count(), 4u);
  // The card is pulled down and then removed twice before a frame runs. Both calls must concern
  // the same card, so that 4 cards become 3, not 2.
  box.pullDownTopCard();
  box.recycleTopCard();
  box.recycleTopCard();
  runFor(1);
  EXPECT_EQ(box.count(), 3u) << "Each card must be removed only once.";
}

TEST_F(Hud, BigWinsAreAnnouncedOnlyInSomeZones) {
  // Each call uses a new room and a new line, so an earlier announcement can't affect the result.
  const auto isAnnounced = [this](int zone, int from, int type, int64_t coins, int fish = 0) {
    Room& room = openRoomFromSeat(0, zone);
    auto& line = room.addChild(make<BroadcastMsgView>(room));
    line.add({{"productId", from}, {"rewardType", type}, {"fishCoin", coins}, {"multiFish", fish}});
    runFor(0.1);
    // Must be read before removeRooms(), because the line belongs to the room.
    const bool isShown = line.isVisible();
    removeRooms();
    return isShown;
  };
  for (const int zone : {1, 2, 3, 4, 5, 8, 12}) {
    // With 10 fish, 20'000'000 coins are announced in zones 2 to 4, but 16'000'000 in zone 4 only.
    EXPECT_EQ(isAnnounced(zone, 4, 2, 20'000'000, 10), zone >= 2 && zone <= 4) << zone;
    EXPECT_EQ(isAnnounced(zone, 4, 2, 16'000'000, 10), zone == 4) << zone;
  }
  // The same sum that is announced for 10 fish isn't for 3.
  EXPECT_FALSE(isAnnounced(4, 4, 2, 20'000'000, 3));
  // Type 0 follows other limits: 1'200'000 coins are enough even in zone 1, without a number of
  // fish.
  EXPECT_TRUE(isAnnounced(1, 4, 0, 1'200'000));
}

TEST_F(Hud, SecretSeaShowsWhatCanBeClaimed) {
  openRoomFromSeat(0, 12);
  const auto task = [](int id, bool isComplete) {
    return Value{{"taskId", id}, {"isComplete", isComplete}, {"alreadyGetAward", false}};
  };
  // Task 1 is complete and unclaimed. The stage needs 10 wish coins and there are 5, so the task
  // alone makes something claimable.
  sendToRooms("nuwa_task_info", {{"taskInfo", Value::list({task(2, false), task(1, true)})},
                                 {"taskTotalInfo", Value::list({{{"wishSum", 10}}})},
                                 {"curWishCoin", 5}});
  EXPECT_TRUE(canClaimTaskReward()) << "A task can be claimed.";
  sendToRooms("nuwa_task_award", {{"taskIds", Value::list({1})}});
  EXPECT_FALSE(canClaimTaskReward());
  // This message raises the coins to 10, which just reaches the stage.
  sendToRooms("nuwa_task_award", {{"curWishCoin", 10}});
  EXPECT_TRUE(canClaimTaskReward()) << "A stage can be claimed.";
  sendToRooms("nuwa_task_total_award", {{"wishSums", Value::list({10})}});
  EXPECT_FALSE(canClaimTaskReward());

  data().player.setGrow(7, 3);
  // The player has 3 of item 7. The first message names two items but one amount, so it must not
  // count as claimable. The valid one comes second, so its result can't be left over from before.
  for (const bool isWhole : {false, true}) {
    sendToRooms("spirit_power_info",
                {{"consumeGrowId", isWhole ? Value::list({7}) : Value::list({7, 8})},
                 {"consumeGrowValue", Value::list({3})}});
    EXPECT_EQ(canClaimSpiritPower(), isWhole);
  }
}

// Hidden buttons leave no gap. Buttons in the same line are next to each other.
TEST_F(Hud, EdgesArrangeTheirButtons) {
  Room& room = openRoomFromSeat(0);
  HudEdges& edges = *room.part<HudEdges>();
  // The room owns the button, so the returned reference stays valid while the button is in the
  // room.
  const auto add = [&](EdgePlace edgePlace) -> Node& {
    Node& button = room.addChild(make<Node>());
    edges.placeAtEdge(button, edgePlace);
    return button;
  };
  // The second button is added before the first, so the order in the line must come from the last
  // number of its place, not from the order of the calls.
  Node &second = add({Side::Left, 12, 2}), &below = add({Side::Left, 13}),
       &first = add({Side::Left, 12});
  // The buttons are arranged while frames run, so each change needs some time before positions are
  // compared.
  runFor(0.1);
  EXPECT_EQ(first.getPositionY(), second.getPositionY());
  EXPECT_LT(first.getPositionX(), second.getPositionX());
  const Vec2 position = first.getPosition();
  EXPECT_LT(below.getPositionY(), position.y);
  first.setVisible(false);
  runFor(0.1);
  EXPECT_EQ(second.getPosition(), position);
  // Now the whole line is hidden, so the next one must move up into its place.
  second.setVisible(false);
  runFor(0.1);
  EXPECT_EQ(below.getPosition(), position);
}

}  // namespace
