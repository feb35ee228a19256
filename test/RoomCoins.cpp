// Coins after a catch, as the player sees them. The displayed gold is the server's total without
// hidden wins, and in the end nothing may stay hidden.
#include "engine/walk/Visible.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/managers/ShowAwardData.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/data/TableRows.h"
#include "module/kelpora/script/fish/FishField.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Relief.h"
#include "module/kelpora/script/utils/Effects.h"
#include "module/kelpora/script/wins/CoinBurst.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/kelpora/script/wins/WinLabel.h"
#include "test/CatchFixture.h"

namespace {

using RoomCoins = CatchFixture;

// Each row sends one win and then samples the displayed gold until it reaches the server's total.
// Displayed gold must stay put when the message arrives, rise in more than one step, never fall
// between samples, and take longer than the row's minimum time. Together these catch coins that
// are counted too early, all at once, or not at all.
TEST_F(RoomCoins, DisplayedGoldRisesAsCoinsLand) {
  const Value lotteryFish{{"fishId", 3}, {"fishGold", 50}, {"lotteryFee", 5}},
      otherLotteryFish{{"fishId", 3}, {"fishGold", 0}, {"fishCoin", 50}};
  // The records name fish by position in `kinds`: fishId 1 is the first entry. A win covers every
  // fish that the record mentions, including those of the lottery. In "exploding boss", 2250
  // contains 2000 for the boss, as in the row "boss", and 50 for the lottery fish with id 3.
  const struct {
    const char* description;
    std::vector<int> kinds;
    const char* message;
    Value record;
    int64_t win;
    // This is a lower bound. Rows with an effect before the coins have a higher one, for example
    // 3.6 for the eel against 0.9 for a plain catch.
    double minSeconds;  // seconds until all coins have landed
  } cases[] = {
      {"one", {1}, "kvor_fish_catch", {{"fishId", Value::list({1})}}, 20, 0.9},
      {"several", {1, 7, 21}, "kvor_fish_catch", {{"fishId", Value::list({1, 2, 3})}}, 720, 0.9},
      {"bomb", {38, 1, 7}, "kvor_fish_catch", {{"fishId", Value::list({1, 2, 3})}}, 0, 2.2},
      {"eel", {17, 1}, "kvor_fish_catch", {{"fishId", Value::list({1, 2})}}, 170, 3.6},
      {"lightning",
       {1},
       "kvor_fish_catch",
       {{"fishId", Value::list({1})}, {"skillTypeId", 101}},
       20,
       2.1},
      {"boss",
       {32},
       "kvor_boss_fish_catch",
       {{"fishId", Value::list({1})}, {"bossType", 1}},
       2000,
       0.9},
      {"boss in a bubble", {32}, "kvor_goods_fish_catch", {{"fishId", 1}}, 2000, 0.9},
      {"boss by a drill", {32}, "fish_drill_crash", {{"fishId", 1}, {"drillMulti", 10}}, 2000, 0.9},
      {"exploding boss",
       {32, 7, 1},
       "kvor_boss_fish_catch",
       {{"fishId", Value::list({1, 2})},
        {"bossType", 2},
        {"lotteryFishCatch", Value::list({lotteryFish})}},
       2250,
       2.9},
      {"boss with a fish of the lottery",
       {32, 7, 1},
       "kvor_boss_fish_catch",
       {{"fishId", Value::list({1, 2})}, {"lotteryFishCatch", Value::list({otherLotteryFish})}},
       2250,
       0.9},
      {"ghost ship",
       {1, 7},
       "fish_ghost_ship_bomb",
       {{"fishIds", Value::list({1, 2})}, {"shipBombGold", 5000}},
       5000,
       0.9},
  };
  Room& room = openRoomFromSeat(0);
  for (const auto& row : cases) {
    SCOPED_TRACE(row.description);
    // The same room serves all rows, and each row uses the ids 1 to 3 again, so leftovers of the
    // previous row have to go first. The clock restarts at 100 s.
    room.clearAndAwaitState();
    room.startAtServerTime(100);
    std::vector<int> kinds = row.kinds;
    // Shorter rows are filled up with fish of kind 1. {17, 1} becomes {17, 1, 1}, and the third
    // fish just swims along uncaught unless the record names it.
    kinds.resize(3, 1);
    addSwimmingFish({kinds[0], kinds[1], kinds[2]});
    int64_t win = row.win;
    // A win of 0 stands for the table values of the three fish, multiplied by the cannon level.
    // The sum runs over the filled-up list, so such a row must name three kinds itself, as "bomb"
    // does; otherwise the padding would be paid too.
    if (!win)
      for (const int kind : kinds)
        win += tables().fish.getRecordById(kind)->baseValue * kCannonLevel;
    // This must be read before the message is sent, because the server's total already rises with
    // `sendWin`.
    const int64_t previousGold = displayedGold(room);
    sendWin(win, row.message, row.record);
    ASSERT_EQ(displayedGold(room), previousGold)
        << "The win must be hidden as soon as the message arrives.";

    int64_t lastGold = previousGold;
    int steps = 0;
    const double startTime = steadySeconds();
    // The loop normally ends as soon as nothing is hidden any more. The limit of 10 s keeps a win
    // that stays hidden from blocking the test; the comparison after the loop then reports it.
    while (displayedGold(room) < serverGold() && steadySeconds() < startTime + 10) {
      runFor(0.05);
      ASSERT_GE(displayedGold(room), lastGold);
      // The comparison yields 0 or 1, so this counts the samples in which the gold has risen, not
      // the amount. It must come before `lastGold` is updated.
      steps += displayedGold(room) > lastGold;
      lastGold = displayedGold(room);
    }
    EXPECT_EQ(displayedGold(room), serverGold());
    // If all coins were released with the first one, or before the effect has ended, the loop
    // would end too soon and fail here.
    EXPECT_GT(steadySeconds() - startTime, row.minSeconds);
    EXPECT_GT(steps, 1) << "The gold must rise in several steps.";
    // The player's data must agree with the room, not just the number on display.
    EXPECT_EQ(data().player.count(Grow::GOLD), serverGold());
  }
  // The gold can be complete while labels and effects still run. They get 8 s to remove themselves
  // from `Coins`.
  runFor(8);
  EXPECT_TRUE(room.part<Coins>()->getChildren().empty()) << "All animations must have ended.";
}

// A bulletLevel of 0 would make the fish worth nothing if it were used as a factor. The expected
// value is the fish's base value times the level of the seat. The message has no gold total, so
// the value can't be derived from one. If the signal isn't sent, `value` stays 0 and the test
// fails as well.
TEST_F(RoomCoins, CatchWithoutLevelUsesLevelOfSeat) {
  Room& room = openRoomFromSeat(0);
  addSwimmingFish({1});
  int64_t value = 0;
  room.fishCaught.connect(&room, [&](const Room::CaughtFish& caught) { value = caught.coins; });
  sendToRooms("kvor_fish_catch", {{"seat", 0}, {"fishId", Value::list({1})}, {"bulletLevel", 0}});
  EXPECT_EQ(value, tables().fish.getRecordById(1)->baseValue * kCannonLevel);
}

// Each interruption hits the coins of a catch at three moments. Coins released twice would lift
// the displayed gold above the server's total, and coins that are forgotten would leave it below.
// The room of seat 2 receives the same messages and must end with the same number.
TEST_F(RoomCoins, InterruptedAnimationReleasesCoinsOnce) {
  Room &room = openRoomFromSeat(0), &otherRoom = openRoomFromSeat(2);
  const std::pair<const char*, std::function<void()>> interruptions[] = {
      {"a new state", [&] { room.clearAndAwaitState(), room.startAtServerTime(100); }},
      {"new records",
       [&] {
         // The record repeats the current total, which already includes the 700 of the catch. The
         // hidden part must therefore not be added on top of it.
         sendToRooms("kvor_player_info",
                     {{"players",
                       Value::list({{{"seat", 0}, {"gold", serverGold()}, {"cannonLevel", 10}}})}});
       }},
      {"another total", [&] { sendWin(500, "kvor_boss_drop_scale", {{"bossId", 99}}); }},
  };
  for (const auto& [description, interrupt] : interruptions) {
    SCOPED_TRACE(description);
    // With 0, the interruption comes before any time has passed since the catch. The other two
    // come while coins are landing or shortly after.
    for (const double delay : {0., 1., 1.5}) {
      addSwimmingFish({21, 7});
      sendWin(700, "kvor_fish_catch", {{"fishId", Value::list({1, 2})}});
      runFor(delay);
      interrupt();
      // Right after the interruption, some coins may still be hidden, so a lower number is allowed
      // here. A higher one would mean that coins were counted twice.
      EXPECT_LE(displayedGold(room), serverGold());
      runFor(4);
      EXPECT_EQ(displayedGold(room), serverGold());
      EXPECT_EQ(displayedGold(otherRoom), serverGold()) << "The other players must see the same.";
    }
  }
}

// A catch has two effects that must not depend on each other: the fish disappears, and the gold of
// the seat changes. The first half has a fish but no player, the second half a player but no fish.
TEST_F(RoomCoins, FishCaughtFromEmptySeatIsRemoved) {
  Room& room = openRoomFromSeat(0);
  addSwimmingFish({1, 2});
  // The message below names seat 3, which now has no player data. Fish 1 must go nevertheless, and
  // fish 2, which the message doesn't name, must stay.
  room.roomData.removePlayerInfo(3);
  sendToRooms("kvor_fish_catch", {{"seat", 3}, {"gold", 5}, {"fishId", Value::list({1})}});
  EXPECT_FALSE(room.part<FishField>()->find(1));
  EXPECT_TRUE(room.part<FishField>()->find(2));
  // No fish has the id 99, so there is no place for coins to start from. Gold that waited for them
  // would stay hidden. The 5 is the new total of the seat and not an amount to add.
  sendToRooms("kvor_fish_catch", {{"seat", 1}, {"gold", 5}, {"fishId", Value::list({99})}});
  EXPECT_EQ(displayedGold(room, 1), 5)
      << "Without a visible fish, the gold must be displayed immediately.";
}

// The same catch may arrive more than once, and its items must be added for the first arrival
// only. Catches and dropped goods are tracked apart from each other: fish 1 pays once for each
// kind of message.
TEST_F(RoomCoins, RepeatedCatchCountsOnce) {
  Room& room = openRoomFromSeat(0);
  addSwimmingFish({1});
  // Four messages name two different fish with 5 diamonds each, so 10 must be counted and not 20.
  // An id has to be remembered even if no such fish was there to be removed.
  for (const int fish : {1, 99, 1, 99})  // fish 99 was never visible here
    sendToRooms("kvor_fish_catch", {{"seat", 0},
                                    {"fishId", Value::list({fish})},
                                    {"growId", Value::list({Grow::DIAMOND})},
                                    {"growCnt", Value::list({5})}});
  EXPECT_EQ(room.ownSeat()->itemCount(Grow::DIAMOND), 10);
  // The catch of fish 1 has been counted above, yet its dropped goods are still new. The first
  // message raises the count from 10 to 15, and the second one changes nothing.
  for (const int fish : {1, 1})
    sendToRooms("kvor_fish_dead_drop_goods", {{"seat", 0},
                                              {"fishId", fish},
                                              {"growId", Value::list({Grow::DIAMOND})},
                                              {"growCnt", Value::list({5})}});
  EXPECT_EQ(room.ownSeat()->itemCount(Grow::DIAMOND), 15);
}

// A player who sits down in this seat meanwhile has won nothing.
TEST_F(RoomCoins, LateWinDoesNotGoToNextPlayer) {
  Room& room = openRoomFromSeat(0);
  // For both messages, coins may start well after the message has arrived. That leaves time for
  // the seat to change hands in between.
  const std::pair<const char*, Value> wins[] = {
      {"fish_black_hole_catch", {{"fishIds", Value::list({1, 2})}, {"holeGold", 77777}}},
      {"fish_starry_sky_shoot",
       {{"starrySkyId", 7}, {"starrySkyMulti", 500}, {"x", 64000}, {"y", 60000}}}};
  for (const auto& [message, record] : wins) {
    addSwimmingFish({20, 20});
    sendWin(77777, message, record, 1);
    // The win is under way by now, but its coins must not have started, or the check below would
    // see the burst of the player who is leaving.
    runFor(0.5);
    room.roomData.removePlayerInfo(1);
    room.playerLeft(1);
    room.roomData.giveSeatToPlayer(1, 4711);
    // The new player comes with a total of his own, 500, which has nothing to do with the 77777 of
    // the previous one.
    sendToRooms("kvor_player_info", {{"players", Value::list({{{"seat", 1}, {"gold", 500}}})}});
    // A burst exists only for a while, so one look at the end could miss it. The children are
    // therefore examined every half second for 10 s.
    for (int i = 0; i < 20; ++i) {
      runFor(0.5);
      for (const auto& child : room.part<Coins>()->getChildren())
        EXPECT_FALSE(dynamic_cast<const CoinBurst*>(child.get())) << message;
    }
  }
}

// Hiding more than the message has added to the total would make the displayed gold drop below its
// old value. In the first row the win is 0, so nothing may be hidden, whatever the fish is worth
// in the table. In the second, the 700 appear both as the rise of the total and as an item of the
// list, and must be hidden once.
TEST_F(RoomCoins, NoMoreIsHiddenThanWasWon) {
  Room& room = openRoomFromSeat(0);
  const Value ids = Value::list({Grow::GOLD, Grow::DIAMOND}), counts = Value::list({700, 1});
  const struct {
    int kind;
    const char* message;
    Value record;
    int64_t win;
  } cases[] = {{58, "fish_fragment_catch", {}, 0},
               {88,
                "kvor_eliminate_fish_catch",
                {{"growId", ids},
                 {"growCnt", counts},
                 {"eliminateCardList", Value::list({Grow::FlowerFruitPai_Wang})}},
                700}};
  for (const auto& row : cases) {
    SCOPED_TRACE(row.message);
    addSwimmingFish({row.kind});
    const int64_t previousGold = displayedGold(room);
    // The rows are constant, so each record is copied before the id of the fish is added. Every
    // row catches the only fish that it has put into the sea, which has the id 1.
    Value record = row.record;
    record.set("fishId", 1);
    sendWin(row.win, row.message, record);
    // Displayed gold is the total minus the hidden part. With 700 won and 1400 hidden, it would be
    // 700 too low here.
    EXPECT_EQ(displayedGold(room), previousGold);
    runFor(4);
    EXPECT_EQ(displayedGold(room), serverGold());
  }
}

// This must hold whatever fish the catch names, and whatever it has paid.
TEST_F(RoomCoins, RewardRightAfterCatchIsAdded) {
  // The rows vary what the client could use to guess whether a reward is already in the total: the
  // fish's value in the table, whether the fish is there, and whether the zone shows coins.
  const struct {
    const char* description;
    int zone, fish;
    int64_t win;
  } cases[] = {{"as the table says", 1, 1, 20},
               {"more than that", 1, 1, 900},
               {"a fish that has gone", 1, 99, 900},
               {"where no coins fall", 9, 1, 900}};
  for (const auto& [description, zone, fish, win] : cases) {
    SCOPED_TRACE(description);
    // The zone is fixed when a room is opened, so each row needs a new room. The server's totals
    // start again with it, or the wins of earlier rows would remain in them.
    removeRooms();
    serverGoldBySeat_.fill(kStartGold);
    Room& room = openRoomFromSeat(0, zone);
    addSwimmingFish({1});
    // Seat 0 is the player's own and seat 1 another player's, and both must add up alike. Fish 1
    // has already been caught for seat 0 when the catch for seat 1 arrives.
    for (const int seat : {0, 1}) {
      sendWin(win, "kvor_fish_catch", {{"fishId", Value::list({fish})}}, seat);
      // This message has no total, and the test doesn't add the 50 to the server's gold. That is
      // why the check below expects 50 more than the total of the catch.
      sendToRooms("kvor_user_prop_summon", {{"seat", seat},
                                            {"awardId", Value::list({Grow::GOLD})},
                                            {"awardCnt", Value::list({50})}});
      runFor(5);
      EXPECT_EQ(displayedGold(room, seat), serverGold(seat) + 50);
    }
  }
}

// A shot wins nothing. If its total has risen, it already includes a reward whose message arrives
// later.
TEST_F(RoomCoins, RewardInTotalOfShotCountsOnce) {
  // Here the total rises by 50 before the shot is sent, so the shot's message already contains the
  // reward. When the reward itself arrives, adding it again would show 50 too much. After a catch,
  // as in the test above, the same message must be added.
  Room& room = openRoomFromSeat(0);
  for (const int seat : {0, 1}) {
    serverGoldBySeat_[seat] += 50;
    sendToRooms(
        "kvor_bullet_create",
        {{"seat", seat}, {"gold", serverGoldBySeat_[seat]}, {"bulletId", 1 + seat}, {"angle", 60}});
    sendToRooms(
        "kvor_user_prop_summon",
        {{"seat", seat}, {"awardId", Value::list({Grow::GOLD})}, {"awardCnt", Value::list({50})}});
    runFor(5);
    EXPECT_EQ(displayedGold(room, seat), serverGold(seat));
  }
}

// The total of a shot may already include a catch whose message arrives after the next shot.
TEST_F(RoomCoins, CatchInTotalOfEarlierShotIsShown) {
  // The first shot has a total that is 20 higher than its cost explains, and the second one has
  // just paid its cost. When the catch arrives, the total doesn't rise any more, so a comparison
  // with the latest total would find no win.
  Room& room = openRoomFromSeat(0);
  addSwimmingFish({1});
  for (const int change : {20 - kCannonLevel, -kCannonLevel}) {
    serverGoldBySeat_[0] += change;
    sendToRooms("kvor_bullet_create",
                {{"seat", 0}, {"gold", serverGold()}, {"bulletId", 1}, {"angle", 60}});
    runFor(0.2);
  }
  // The win is 0 because the 20 were added to the server's total with the first shot.
  sendWin(0, "kvor_fish_catch", {{"fishId", Value::list({1})}});
  // The label must appear although the message itself brings no change of the total.
  EXPECT_TRUE(waitUntil([&] { return showsText(*room.part<Coins>(), "+*"); }, 3));
  runFor(4);
  EXPECT_EQ(displayedGold(room), serverGold());
}

// A list shows the gold that was bought. The fish after it pays only an item.
TEST_F(RoomCoins, PurchaseIsNotShownAsCatch) {
  // The total rises by 60,000 in the message of the catch, but the list opened before has already
  // accounted for this amount. The catch must not claim it as its win, neither with a label nor by
  // hiding gold.
  Room& room = openRoomFromSeat(0);
  addSwimmingFish({21});
  itemDelivery().showView(
      {{"growId", Value::list({Grow::GOLD})}, {"growValue", Value::list({60'000})}});
  sendWin(60'000, "kvor_fish_catch",
          {{"fishId", Value::list({1})},
           {"growId", Value::list({Grow::KVOR_OCEAN_STAR_ID})},
           {"growCnt", Value::list({1})}});
  runFor(0.5);
  EXPECT_FALSE(showsText(*room.part<Coins>(), "*60000"));
  EXPECT_EQ(displayedGold(room), serverGold());
}

// Each item counts once, even if several arrive in one frame. The player sees it when it falls.
TEST_F(RoomCoins, ItemsCountBeforeTheyAreDisplayed) {
  // Two counts are compared: what the player owns, which changes with the message, and what is
  // displayed, which follows when the item falls.
  Room& room = openRoomFromSeat(0);
  constexpr int kStar = Grow::KVOR_OCEAN_STAR_ID;
  const int64_t previousStars = data().player.count(kStar);
  const Value goods = Value::list({{{"goodsId", kStar}, {"goodsCnt", 3}}});
  addSwimmingFish({1, 32});
  sendWin(20, "kvor_fish_catch",
          {{"fishId", Value::list({1})},
           {"growId", Value::list({kStar, Grow::GOLD, 5})},  // 5 has no count, so it is ignored
           {"growCnt", Value::list({2, 20})}});
  sendWin(2000, "kvor_boss_fish_catch", {{"fishId", Value::list({2})}, {"dropGoodsInfo", goods}});
  // No time has passed since the two messages, and 2 + 3 stars are owned already.
  EXPECT_EQ(data().player.count(kStar), previousStars + 5);
  runFor(0.2);
  // The 3 stars of the boss are on display, and the 2 of the other catch are still held back.
  EXPECT_EQ(data().player.displayedCount(kStar), previousStars + 3);
  // Clearing the room ends the animations, so the 2 stars still held back must be released at
  // once.
  room.clearAndAwaitState();
  EXPECT_EQ(data().player.displayedCount(kStar), previousStars + 5);
  EXPECT_EQ(room.ownSeat()->itemCount(kStar), previousStars + 5);
  // The purse has the whole total even while coins are hidden from the display.
  EXPECT_EQ(room.ownSeat()->purse().amount(), serverGold());
}

// A window shows the reward first. If the room restarts meanwhile, nothing may be lost.
TEST_F(RoomCoins, RewardCountsBeforeItsWindowCloses) {
  Room& room = openRoomFromSeat(0, 5);
  constexpr int64_t diamonds = 40;
  data().player.setGrow(Grow::DIAMOND, diamonds);
  runFor(1.1);  // otherwise the last total would count as including the reward
  // The wallet gets a moment to update its text before it is read.
  const auto reads = [&](const char* text) {
    runFor(0.1);
    return showsText(*room.part<Guns>()->findChild("OwnWallet"), text);
  };
  sendToRooms("fish_match_task_award", {{"seat", 0},
                                        {"taskType", 2},
                                        {"growId", Value::list({Grow::GOLD, Grow::DIAMOND})},
                                        {"growValue", Value::list({700, 5})}});
  // The reward belongs to the purse at once, while the display waits for the window. The same
  // holds for the diamonds: 45 are owned and 40 are shown.
  EXPECT_EQ(room.ownSeat()->purse().amount(), kStartGold + 700);
  EXPECT_EQ(displayedGold(room), kStartGold);
  EXPECT_EQ(data().player.count(Grow::DIAMOND), diamonds + 5);
  EXPECT_TRUE(reads("40"));
  // The window is interrupted here. What it held back must still reach the display, and just once:
  // 45 diamonds and 700 more gold.
  room.clearAndAwaitState();
  room.startAtServerTime(100);
  runFor(8);
  EXPECT_TRUE(reads("45"));
  EXPECT_EQ(displayedGold(room), kStartGold + 700);
  EXPECT_EQ(data().player.displayedCount(Grow::DIAMOND), diamonds + 5);
}

// The diamonds in the message include the reward that still flies. The message has no total of
// coins.
TEST_F(RoomCoins, HigherCannonLevelPaysOnce) {
  Room& room = openRoomFromSeat(0);
  const Value awards =
      Value::list({Grow::GOLD, Grow::DIAMOND, Grow::KVOR_OCEAN_STAR_ID, Grow::KELPORA_GROW_GUN4});
  const Value gift{{"growId", Value::list({Grow::KELPORA_GROW_ICE})},
                   {"growValue", Value::list({3})}};  // one gift for each level that has one
  // Ice may already be there from the start, so the test compares with the earlier count. Two
  // gifts of 3 must add 6.
  const int64_t ice = room.ownSeat()->itemCount(Grow::KELPORA_GROW_ICE);
  data().player.setGrows(Value::list({Grow::DIAMOND}), Value::list({30}));  // some send it twice
  sendToRooms("fish_cannon_upgrade", {{"seat", 0},
                                      {"level", 20},
                                      {"oceanStar", 7},
                                      {"diamond", 30},
                                      {"upgradeAwardId", awards},
                                      {"upgradeAwardCount", Value::list({1000, 5, 2, 86400})},
                                      {"giftList", Value::list({gift, gift})}});
  // The 30 diamonds of the message are the final count, so the 5 awarded must not be added again.
  // For the stars it is the other way round: the 7 of the message and the 2 awarded make 9.
  EXPECT_EQ(room.ownSeat()->itemCount(Grow::DIAMOND), 30);
  EXPECT_EQ(room.ownSeat()->itemCount(Grow::KELPORA_GROW_ICE), ice + 6);
  // 30 are owned and 5 of them are still hidden, which leaves 25.
  EXPECT_EQ(data().player.displayedCount(Grow::DIAMOND), 25) << "The diamonds are still flying.";
  runFor(0.2);
  EXPECT_EQ(data().player.displayedCount(Grow::DIAMOND), 30);
  EXPECT_TRUE(showsText(*room.part<Guns>()->findChild("OwnWallet"), "30"));
  // The cannon is awarded as a duration: 86400 seconds must be displayed as one day.
  EXPECT_TRUE(showsText(*room.part<Coins>(), "狂暴骑士(1天)"));
  EXPECT_EQ(room.ownSeat()->itemCount(Grow::KVOR_OCEAN_STAR_ID), 9);
  EXPECT_EQ(displayedGold(room), kStartGold + 1000);
  EXPECT_EQ(room.ownSeat()->unlockedCannonLevel, 20);
  // With a level that isn't in the table, shots would be free.
  for (const char* change : {"fish_cannon_upgrade", "fish_switch_cannon_level"})
    sendToRooms(change, {{"seat", 0}, {"level", 0}});
  // Both messages with level 0 must be ignored. The unlocked level stays 20, and a shot costs as
  // much as before, since a higher unlocked level alone doesn't switch the cannon.
  EXPECT_EQ(room.ownSeat()->unlockedCannonLevel, 20);
  EXPECT_EQ(room.ownSeat()->shotCost(), kCannonLevel);
}

// Some catches have no gold total. The player must see what he has won, and the displayed gold must
// not fall.
TEST_F(RoomCoins, WinWithoutTotalIsShown) {
  // The message names a win of 50 but no total. The amount is shown as text, over the sea and in
  // the wallet, while the gold itself stays as it was. If the 50 were hidden from a total that
  // never got them, the display would fall to 50 below the start.
  Room& room = openRoomFromSeat(0);
  addSwimmingFish({1});
  sendToRooms("kvor_lottery_fish_catch", {{"seat", 0}, {"fishId", 1}, {"fishGold", 50}});
  EXPECT_EQ(displayedGold(room), kStartGold);
  const auto showsWin = [&](const Node& where) { return showsText(where, "+50"); };
  EXPECT_TRUE(waitUntil([&] { return showsWin(*room.part<Coins>()); }, 3));
  EXPECT_TRUE(waitUntil([&] { return showsWin(*room.part<Guns>()->findChild("OwnWallet")); }, 3));
  EXPECT_EQ(displayedGold(room), kStartGold);
  // Coins that come with a summoned fish are in no later total, either.
  sendToRooms(
      "kvor_user_prop_summon",
      {{"seat", 0}, {"awardId", Value::list({Grow::GOLD})}, {"awardCnt", Value::list({700})}});
  // Unlike the 50 above, these 700 are added to the displayed gold immediately.
  EXPECT_EQ(displayedGold(room), kStartGold + 700);
}

TEST_F(RoomCoins, WinLabelsDoNotOverlap) {
  Room& room = openRoomFromSeat(0);
  Coins& coins = *room.part<Coins>();
  // The offer covers a part of the sea, which the labels must avoid as well.
  data().player.setGrow(Grow::RELIEF_CNT, 1);
  room.part<Relief>()->showReliefOffer(*room.ownSeat());
  // Some points repeat or lie close together, so their labels compete for the same place. Others
  // lie at the right edge or, with y = 20, behind the buttons. The large amount makes each label
  // wide.
  for (const Vec2 from : {Vec2{1270, 500},
                          {640, 500},
                          {700, 500},
                          {1100, 500},
                          {640, 500},
                          {670, 500},
                          {640, 20},
                          {640, 20},
                          {330, 240}})
    coins.burst(from, 0, HeldBackWin(12'345'678), 50);
  runFor(0.4);
  constexpr float kButtonsHeight = 84;
  std::vector<Rect> areas{room.part<Relief>()->getCascadeBoundingBox(),
                          {0, 0, 1280, kButtonsHeight}};
  for (const auto& child : coins.getChildren())
    if (const auto* label = dynamic_cast<const WinLabel*>(child.get()))
      areas.push_back(label->area());
  // Two fixed areas and nine labels make 11. Without this check, a label that is missing would
  // pass as one that doesn't overlap.
  ASSERT_EQ(areas.size(), 11u);
  // Each pair is compared once, because j stays below i.
  for (size_t i = 0; i < areas.size(); ++i)
    for (size_t j = 0; j < i; ++j) EXPECT_TRUE(areas[i].intersected(areas[j]).empty()) << i << j;
}

TEST_F(RoomCoins, WinLabelStaysNearItsCatch) {
  // The second height makes the visible part of the sea lower than the design height of 720. The
  // sizes are set before the room is opened, and the points at the lower edge are taken from the
  // visible area and not from fixed numbers.
  for (const float height : {720.f, 576.f}) {
    director().setFrameSize({1280, height});
    director().setDesignResolution({1280, 720}, FitPolicy::FixedWidth);
    Room& room = openRoomFromSeat(0);
    Coins& coins = *room.part<Coins>();
    const Rect sea = room.fieldView.visibleArea();
    showWinPlate(room, 0, "big 39", 500);
    const Vec2 plate = coins.findChild(kPlateNodeName)->getPosition();
    // The first point lies beside the plate of a big win, the others in the open sea, at its edges
    // and in corners of the design area.
    for (const Vec2 from : {plate + Vec2{40, -20},
                            {640, 500},
                            {1180, 300},
                            {640, sea.y},
                            {330, sea.y + 130},
                            {0, 0},
                            {1280, 0},
                            {1280, 720}}) {
      coins.burst(from, 0, HeldBackWin(300), 1);
      runFor(0.25);
      // The last label and the last burst among the children win. Each pass waits 3 s at its end,
      // so the ones found belong to the current point.
      const WinLabel* label = nullptr;
      const CoinBurst* burst = nullptr;
      for (const auto& child : coins.getChildren()) {
        if (const auto* found = dynamic_cast<const WinLabel*>(child.get())) label = found;
        if (const auto* found = dynamic_cast<const CoinBurst*>(child.get())) burst = found;
      }
      const auto position = testing::Message() << height << ": " << from.x << ' ' << from.y;
      ASSERT_TRUE(label && burst) << position;
      const Rect area = label->area();
      // The lower left and the upper right corner are inside, and so is the whole rectangle.
      EXPECT_TRUE(sea.contains({area.x, area.y}) && sea.contains({area.right(), area.top()}))
          << position;
      // The distance is measured from the burst and not from `from`, since the label has to be
      // near the coins that the player sees.
      EXPECT_LT(label->getPosition().distance(burst->getPosition()), 170) << position;
      EXPECT_TRUE(area.intersected(burst->area()).empty()) << position;
      runFor(3);
    }
  }
}

TEST_F(RoomCoins, EachEffectEndsInTime) {
  Room& room = openRoomFromSeat(0);
  Coins& coins = *room.part<Coins>();
  std::map<std::string, int> ended;
  // An effect that loops and has no duration won't end by itself, so whoever shows it must remove
  // it.
  const auto isEndless = [](const Effect& effect) {
    return effect.loops && !effect.durationSeconds;
  };
  for (const Effect& effect : tables().effects.records()) {
    showEffect(effect.name, coins, {}).removeFromParent();  // must not call back
    // The name is copied into the callback, which runs long after this pass of the loop.
    Node& played =
        showEffect(effect.name, coins, {}, [&ended, name = effect.name] { ++ended[name]; });
    // Removal from outside isn't an end, so the callback of an endless effect must not run. The
    // test expects 0 calls for it, and 1 for the others.
    if (isEndless(effect)) played.performWithDelay([&played] { played.removeFromParent(); }, 2);
  }
  runFor(9);
  // An effect that hasn't called back has no entry in the map, and the lookup then yields 0. Two
  // calls would fail just like none.
  for (const Effect& effect : tables().effects.records())
    EXPECT_EQ(ended[effect.name], isEndless(effect) ? 0 : 1) << effect.name;
  EXPECT_TRUE(coins.getChildren().empty());
}

// --- An update may replace the tables ---

class OtherTables : public CatchFixture {
 protected:
  // The file must be written before a `Tables` object is created, so that the new records are the
  // ones it reads.
  static void replace(const std::string& table, const Value& records) {
    files().writeJson("update/module/kelpora/res/kelporaconfig/" + table + ".json", records);
  }
};

// Gold must be released even if the effect that it waits for doesn't exist. The messages cover
// catches of four kinds, a drill, a bomb and a prop; each win raises the total, and none of it may
// stay hidden.
TEST_F(OtherTables, MissingEffectDoesNotChangeWins) {
  replace("effects", Value::list());
  const Tables without;
  Room& room = openRoomFromSeat(0);
  addSwimmingFish({12, 20, 25, 32, 1});
  for (const int fish : {1, 2, 3, 4}) {
    sendWin(5000, "kvor_fish_catch", {{"fishId", Value::list({fish})}});
    runFor(0.5);
  }
  sendToRooms("fish_drill_shoot", {{"seat", 0}, {"drillId", 1}, {"angle", -60}});
  runFor(1);
  sendWin(20, "fish_drill_crash",
          {{"drillId", 1}, {"fishId", 5}, {"drillMulti", 10}, {"drillGold", 20}});
  sendWin(60, "fish_super_weapons_bomb", {{"sumAddGold", 60}});
  sendToRooms("kvor_user_prop", {{"seat", 0}, {"propType", Grow::KELPORA_GROW_LOCK}});
  runFor(5);
  EXPECT_EQ(displayedGold(room), serverGold());
  // The missing effects have to be reported and not skipped silently.
  EXPECT_NE(takeErrors(), "");
  // The rooms belong to the fixture and would outlive the local tables, so they must be removed
  // first.
  removeRooms();
}

TEST_F(OtherTables, FishMayHaveOtherNumbers) {
  Value fish = readTable("fish");
  // Every kind moves by 1000, for example from 1 to 1001. Code that looks for a kind by a fixed
  // number would now find nothing.
  for (size_t i = 0; i < fish.size(); ++i) fish.at(i).set("id", fish[i]["id"].toInt() + 1000);
  replace("fish", fish);
  const Tables renumbered;
  openRoomFromSeat(0);
  EXPECT_NE(takeErrors(), "") << "Other tables still have the old numbers.";
  sendToRooms("fish_drill_shoot", {{"seat", 0}, {"drillId", 1}, {"angle", -60}});
  // The plate must appear although the number of the crab has changed as well.
  sendToRooms("fish_drill_bomb",
              {{"seat", 0}, {"drillId", 1}, {"drillMulti", 10}, {"drillGold", 800}});
  runFor(1.5);
  EXPECT_TRUE(findVisible("Plate")) << "The plate of the crab must appear.";
  removeRooms();
}

}  // namespace
