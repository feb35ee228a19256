// Animations of rewards. The player gets each reward once, even if its animation is interrupted.
#include "engine/walk/Visible.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/Data.h"
#include "module/kelpora/script/catches/ArrivalBanners.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/guns/Trigger.h"
#include "module/kelpora/script/unopened/GoldenKing.h"
#include "module/kelpora/script/unopened/JackpotSlot.h"
#include "module/kelpora/script/wins/Coins.h"
#include "module/kelpora/script/wins/Plates.h"
#include "module/kelpora/script/wins/WinAnimations.h"
#include "test/CatchFixture.h"

namespace {

// Feeds a room with server messages or direct calls on its parts, lets simulated time run and then
// compares amounts. Three figures matter: what a seat owns, what is displayed, and the gold in
// serverGoldBySeat_, which the tests raise by hand. The display may lag behind ownership while an
// animation runs, and has to catch up when it ends or is cut short. Cases within a test often
// share one room, so expected totals are carried from case to case.
constexpr int kStar = Grow::KVOR_OCEAN_STAR_ID;

class RoomAnimations : public CatchFixture {
 protected:
  // The lists are parallel: id and count at the same index belong together. The level test repeats
  // the amounts 3, 500 and 7 in its sums, so change them together.
  static Value awards() {
    return {{"awardGrowId", Value::list({kStar, Grow::GOLD, Grow::DIAMOND})},
            {"awardGrowCnt", Value::list({3, 500, 7})}};
  }
  // Leaves serverGoldBySeat_ alone, so a test that compares gold has to add the 500 itself.
  void sendLevel(int level, int seat = 0) {
    Value message = awards();
    message.merge({{"seat", seat}, {"playerLevel", level}});
    sendToRooms("fish_player_upgrade_award", message);
  }
  static void tapDark() {
    director().touchDown(1, {40, 300});
    director().touchUp(1, {40, 300});
  }
};

TEST_F(RoomAnimations, NewLevelGivesItsRewardOnce) {
  Room& room = openRoomFromSeat(0);
  WinAnimations& animations = *room.part<WinAnimations>();
  const struct {
    const char* description;
    // Seconds from the award to the interruption. The uninterrupted case allows 5.1, and the tap
    // at 4.95 falls just before that, where the tap and the normal end could both pay out.
    double delay;
    std::function<void()> interrupt;
  } cases[] = {
      {"nothing", 5.1, [] {}},
      {"a tap too early does nothing", 1,
       [&] {
         tapDark();
         runFor(0.1);
         EXPECT_EQ(animations.getChildren().size(), 1);
         runFor(4);
       }},
      {"a tap", 2.5, tapDark},
      {"a tap as its time is up", 4.95, tapDark},
      {"a tide", 1, [&] { sendToRooms("kvor_scene_change"); }},
      {"a new state", 1, [&] { room.clearAndAwaitState(), room.startAtServerTime(100); }},
      {"the next level", 1, [&] { sendLevel(9), serverGoldBySeat_[0] += 500, runFor(4.2); }},
  };
  // Running totals for all cases. They are raised inside the checks below, which works because the
  // EXPECT macros evaluate each argument once.
  int64_t stars = room.ownSeat()->itemCount(kStar), gems = room.ownSeat()->itemCount(Grow::DIAMOND);
  for (const auto& [description, delay, interrupt] : cases) {
    SCOPED_TRACE(description);
    sendLevel(8);
    serverGoldBySeat_[0] += 500;
    EXPECT_EQ(room.ownSeat()->itemCount(kStar), stars += 3)
        << "The item must count from the start.";
    EXPECT_EQ(data().player.displayedCount(kStar), stars - 3)
        << "The item must not be displayed yet.";
    EXPECT_EQ(displayedGold(room), serverGold() - 500);
    runFor(delay);
    interrupt();
    // The second award adds another 3 stars and 7 diamonds, so this case ends 6 and 14 higher. The
    // string_view compares the text, where two const char* would compare addresses.
    if (std::string_view(description) == "the next level") stars += 3, gems += 7;
    runFor(0.1);
    EXPECT_FALSE(findVisible("Panel_dark"));
    EXPECT_EQ(data().player.displayedCount(kStar), stars);
    EXPECT_EQ(data().player.displayedCount(Grow::DIAMOND), gems += 7);
    EXPECT_EQ(displayedGold(room), serverGold());
    // Gives an animation that was cut short time to reach its normal end, so that a second payment
    // would show up in the totals.
    runFor(5);
    EXPECT_EQ(room.ownSeat()->itemCount(kStar), stars) << "The item must not be added again.";
    EXPECT_EQ(room.ownSeat()->purse().amount(), serverGold());
  }
}

// Walks through the ranking: a boss win displaces the level celebration, a boss arrival displaces
// the boss win, a big win waits for the arrival, and the celebration returns after them.
TEST_F(RoomAnimations, NewLevelWaitsForMoreImportantAnimations) {
  Room& room = openRoomFromSeat(0);
  const auto isCelebrated = [] { return findVisible("LevelUp/Panel_dark") != nullptr; };
  sendLevel(8);
  runFor(0.5);
  EXPECT_TRUE(isCelebrated());
  showBossWin(room, 5000, 0);
  room.part<WinAnimations>()->endBounty(room.addChild(make<Node>()));
  runFor(0.1);
  EXPECT_FALSE(findVisible("bountyLost"));
  EXPECT_TRUE(findVisible("bossWon"));
  EXPECT_FALSE(isCelebrated());
  room.part<ArrivalBanners>()->announce(*tables().fish.getRecordByName("najia"), false);
  showBigWin(room, 5000);
  runFor(0.1);
  EXPECT_TRUE(findVisible("bossComes"));
  EXPECT_FALSE(findVisible("bossWon"));
  EXPECT_FALSE(findVisible("WinAnimations/jackpot"));
  EXPECT_TRUE(waitUntil([] { return findVisible("WinAnimations/jackpot"); }, 5));
  EXPECT_FALSE(findVisible("bossComes"));
  room.part<WinAnimations>()->showCannonGift({room, *room.ownSeat(), Value::list()}, [] {});
  EXPECT_TRUE(waitUntil(isCelebrated, 20));
  EXPECT_FALSE(room.part<WinAnimations>()->blocksUnlockBar());
}

// Three effects are requested at once, 3.4 seconds after a first boss win. They are expected as
// boss win, jackpot, arrival, the reverse of the calls.
TEST_F(RoomAnimations, WaitingWinsAreShownByImportance) {
  Room& room = openRoomFromSeat(0);
  showBossWin(room, 5000, 0);
  runFor(3.4);
  room.part<ArrivalBanners>()->announce(*tables().fish.getRecordByName("bitfish"), false);
  showBigWin(room, 7000);
  showBossWin(room, 9000, 0);
  // Each round takes 1 + 2.6 = 3.6 seconds. Counted from the first boss win, the checks fall at
  // 4.4, 8.0 and 11.6 seconds, so a changed effect length can break them.
  for (const char* effectName : {"bossWon", "jackpot", "fishComes"}) {
    runFor(1);
    EXPECT_TRUE(findVisible(std::string("WinAnimations/") + effectName)) << visibleTree();
    runFor(2.6);
  }
}

TEST_F(RoomAnimations, GiftIsShownBeforeTotalsRise) {
  Room& room = openRoomFromSeat(0);
  WinAnimations& shows = *room.part<WinAnimations>();
  const Value gift{{"growId", Value::list({kStar, Grow::GOLD, Grow::DIAMOND})},
                   {"growValue", Value::list({3, 500, 7})}};
  for (const bool cut : {false, true}) {
    SCOPED_TRACE(cut ? "cut" : "whole");
    const int64_t stars = 40, gems = 100;  // the diamonds in the message include those of the gift
    sendToRooms("fish_cannon_upgrade", {{"seat", 0},
                                        {"level", 20},
                                        {"oceanStar", stars},
                                        {"diamond", gems},
                                        {"giftList", Value::list({gift})}});
    serverGoldBySeat_[0] += 500;
    EXPECT_TRUE(shows.blocksUnlockBar());
    EXPECT_EQ(displayedGold(room), serverGold() - 500);
    runFor(2);
    // The stars in the message exclude the gift and the diamonds include it. So 40 and 100 - 7 =
    // 93 are displayed now, and 40 + 3 = 43 and 100 at the end.
    EXPECT_EQ(data().player.displayedCount(kStar), stars);
    EXPECT_EQ(data().player.displayedCount(Grow::DIAMOND), gems - 7);
    EXPECT_TRUE(showsText(*room.part<Guns>()->findChild("OwnWallet"), std::to_string(gems - 7)));
    // Clearing the room interrupts the animation 2 seconds in. The gift must then be complete
    // after 0.1 seconds, where the undisturbed round gets 9.
    if (cut) room.clearAndAwaitState(), room.startAtServerTime(100);
    runFor(cut ? 0.1 : 9);
    EXPECT_FALSE(shows.blocksUnlockBar());
    EXPECT_TRUE(shows.getChildren().empty());
    EXPECT_EQ(data().player.displayedCount(kStar), stars + 3);
    EXPECT_EQ(data().player.displayedCount(Grow::DIAMOND), gems);
    EXPECT_EQ(displayedGold(room), serverGold());
  }
}

TEST_F(RoomAnimations, TrayOpensAfterGiftWithTorpedo) {
  openRoomFromSeat(0);
  const Value gift{{"growId", Value::list({Grow::TORPEDO_BRONDE_ID})},
                   {"growValue", Value::list({1})}};
  sendToRooms("fish_cannon_upgrade",
              {{"seat", 0}, {"level", 20}, {"giftList", Value::list({gift})}});
  const auto isTrayOpen = [] { return findVisible("Button_shell_2") != nullptr; };
  EXPECT_FALSE(isTrayOpen());
  EXPECT_TRUE(waitUntil(isTrayOpen, 10));
}

TEST_F(RoomAnimations, BountyPaysItsWinner) {
  Room& room = openRoomFromSeat(0);
  WinAnimations& animations = *room.part<WinAnimations>();
  const Value prizes = Value::list({{{"growId", kStar}, {"value", 25}}});
  const struct {
    const char* description;
    int winner;
    // Seconds the board remains after the bounty ends. For 3.2 the test looks at 2.9 and again at
    // 3.5, and for 0 the board must be gone at once.
    double boardStays;
  } cases[] = {
      {"the player", 0, 3.2}, {"another", 2, 3.2}, {"nobody", -1, 0}, {"who has left", 3, 3.2}};
  room.roomData.removePlayerInfo(3);
  for (const auto& [description, winner, boardStays] : cases) {
    SCOPED_TRACE(description);
    SeatRecord* seat = room.seat(winner);
    const int64_t previousStars = seat ? seat->itemCount(kStar) : 0;
    // The room holds the node and this reference only watches it, so it turns empty when the
    // animation removes the board.
    Weak<Node> board = &room.addChild(make<Node>());
    animations.endBounty(*board.get(), winner, prizes);
    if (boardStays) runFor(boardStays - 0.3);
    EXPECT_EQ(bool(board), boardStays > 0);
    runFor(0.6);
    EXPECT_FALSE(board);
    runFor(6);
    EXPECT_TRUE(animations.getChildren().empty());
    if (seat) {
      EXPECT_EQ(seat->itemCount(kStar), previousStars + 25);
    }
    if (winner == 0) {
      EXPECT_EQ(data().player.displayedCount(kStar), previousStars + 25);
    }
  }
  // The bounty has already ended here, as its time is up.
  const int64_t previousStars = data().player.displayedCount(kStar);
  // No time is run between this message and the check, so these 25 stars have to be displayed
  // without waiting for an animation.
  sendToRooms(
      "kvor_time_task_complete",
      {{"seat", 0}, {"awardGrowId", Value::list({kStar})}, {"awardGrowCnt", Value::list({25})}});
  EXPECT_EQ(data().player.displayedCount(kStar), previousStars + 25);
}

TEST_F(RoomAnimations, DailyTaskGivesItsReward) {
  Room& room = openRoomFromSeat(0);
  WinAnimations& shows = *room.part<WinAnimations>();
  const Value prizes = Value::list({{{"growId", kStar}, {"value", 25}}});
  int64_t stars = room.ownSeat()->itemCount(kStar);
  for (const bool inBox : {false, true})
    for (const bool cut : {false, true}) {
      SCOPED_TRACE(std::string(inBox ? "in a box" : "at once") + (cut ? ", cut" : ""));
      shows.showTaskReward(Winnings(room, *room.ownSeat(), prizes), {1000, 360}, inBox);
      // Without a box the reward is displayed at once. In a box it is held back until the
      // animation ends or is cut, and both ways must arrive at the same 25.
      EXPECT_EQ(data().player.displayedCount(kStar), inBox ? stars : stars + 25);
      runFor(2);
      if (cut) room.clearAndAwaitState(), room.startAtServerTime(100);
      runFor(cut ? 0.1 : 6);
      EXPECT_EQ(data().player.displayedCount(kStar), stars += 25);
      EXPECT_TRUE(shows.getChildren().empty());
    }
}

// The next task is active before it is visible.
TEST_F(RoomAnimations, DailyTasksAreCompletedInOrder) {
  Room& room = openRoomFromSeat(0);
  for (const int order : {1, 2})
    sendToRooms("kvor_create_daily_task",
                {{"seat", 0}, {"taskOrder", order}, {"taskType", 2}, {"taskTarget", 10}});
  // The message doesn't say which task is done. Each one must remove a single task from the data,
  // though only a second has passed since the last.
  for (const size_t remaining : {1, 0}) {
    runFor(1);
    sendToRooms("kvor_daily_task_complete", {{"seat", 0}});
    EXPECT_EQ(room.roomData.dailyTasks.size(), remaining);
  }
  runFor(10);
  EXPECT_FALSE(findVisible("Button_fold"));
}

// Starts all animations at the same time, twice. Then the player leaves in the middle of them.
TEST_F(RoomAnimations, LeavingEndsAllAnimations) {
  // The short delays leave at different stages of the animations, and 30 seconds lets everything
  // finish, which the block for delays over 20 checks.
  for (const double delay : {0., 0.7, 2.6, 4.5, 6.2, 30.}) {
    SCOPED_TRACE(delay);
    Room& room = openRoomFromSeat(0);
    WinAnimations& animations = *room.part<WinAnimations>();
    const FishKind& king = *tables().fish.getRecordByName("dalongxiawang");
    const Value prizes = Value::list({{{"growId", kStar}, {"value", 25}}});
    for (int round = 0; round < 2; ++round) {
      sendLevel(8);
      animations.showCannonGift({room, *room.ownSeat(), prizes}, [] {});
      for (const int winner : {0, 2, -1})
        animations.endBounty(room.addChild(make<Node>()), winner, prizes);
      animations.showTaskReward({room, *room.ownSeat(), prizes}, {1000, 360}, true);
      for (const int grade : {JackpotResult::First, JackpotResult::Second, JackpotResult::Third})
        for (const int seat : {0, 3})
          showJackpotPrize(room, {.seatNumber = seat, .grade = grade, .coins = 500});
      for (const int times : {2, 5, 10}) showKingWin(room, {640, 360}, {king, times, 5000, 0});
      for (const int boss : {33, 48, 49})
        room.part<ArrivalBanners>()->announce(*tables().fish.getRecordById(boss), false);
      showBossWin(room, 5000, 0.2);
      sendToRooms("kvor_scene_change");
    }
    runFor(delay);
    if (delay > 20) {
      EXPECT_TRUE(animations.getChildren().empty());
      EXPECT_TRUE(room.part<Coins>()->getChildren().empty());
      EXPECT_EQ(displayedGold(room), room.ownSeat()->purse().amount());
    }
    // Time goes on after the rooms are gone, so callbacks left behind would run now. Afterwards no
    // amount may still be held back from the display.
    removeRooms();
    runFor(10);
    for (const int item : {kStar, int(Grow::GOLD), int(Grow::DIAMOND)})
      EXPECT_EQ(data().player.displayedCount(item), data().player.count(item)) << item;
  }
}

// A great plate closes when the player fires there. None of his quick shots may be lost.
TEST_F(RoomAnimations, GreatPlateDoesNotCatchShots) {
  Room& room = openRoomFromSeat(0);
  int touchCount = 0;
  room.part<Trigger>()->touched.connect(&room, [&](Vec2) { ++touchCount; });
  showWinPlate(room, {0, *tables().fish.getRecordById(1), 3000, 10, 300});
  const Node& plate = room.part<Coins>()->child(kPlateNodeName);
  // Touches are given in frame pixels, so the origin of the plate goes from node to world space
  // and then through the design transform.
  const Vec2 pixel = director().designToFrame().apply(plate.convertToWorldSpace({}));
  for (int i = 0; i < 15; ++i) {
    director().touchDown(0, pixel);
    director().touchUp(0, pixel);
    runFor(0.12);
  }
  EXPECT_EQ(touchCount, 15);
  EXPECT_FALSE(findVisible("Plate"));
}

TEST_F(RoomAnimations, WinPlatesOfAllSeatsDoNotOverlap) {
  director().setFrameSize({1280, 576});
  director().setDesignResolution({1280, 720}, FitPolicy::FixedWidth);
  for (const int lastSeat : {0, 3}) {  // the player's plate may appear after the opposite one
    Room& room = openRoomFromSeat(0);
    const Coins& coins = *room.part<Coins>();
    // For lastSeat 0 the seats come as 1, 2, 3, 0 and for 3 as 0, 1, 2, 3, so the player's plate
    // is once the last and once the first.
    for (int i = 1; i <= 4; ++i) showWinPlate(room, (lastSeat + i) % 4, "big 39", 500);
    ASSERT_EQ(coins.getChildren().size(), 4u);
    for (const auto& plate : coins.getChildren())
      for (const auto& otherPlate : coins.getChildren())
        EXPECT_TRUE(plate == otherPlate ||
                    plate->getPosition().distance(otherPlate->getPosition()) > 200)
            << lastSeat;
    showBossWin(room, 30'000, 0);
    runFor(0.1);
    EXPECT_EQ(platePosition(room, 0).x, room.fieldView.gunFoot(0).x)
        << "The middle is reserved for the trophy.";
  }
}

// Animations that the room doesn't use yet. They must also end and release what they hide.
TEST_F(RoomAnimations, PrizesAreShownInTurn) {
  Room& room = openRoomFromSeat(0);
  auto& slot = room.addChild(make<JackpotSlot>(room));
  const Value star = Value::list({{{"growId", kStar}, {"value", 2}}});
  const int64_t stars = room.ownSeat()->itemCount(kStar);
  slot.addResult({.seatNumber = 0, .grade = JackpotResult::Third, .coins = 1'000'000});
  slot.addResult({.seatNumber = 1, .grade = 7});  // an unknown grade
  // The winner is seat 2, but the bonus is keyed by seat 0, so the 2 stars go to the player. 2550
  // basis points are 25.5 percent, as the text below must say.
  slot.addResult({.seatNumber = 2,
                  .grade = JackpotResult::First,
                  .coins = 50,
                  .poolShareBasisPoints = 2550,
                  .bonuses = {{0, star}}});
  serverGoldBySeat_[0] += 1'000'000;
  // At 4.2 seconds the million is already in the purse but not yet in the displayed gold. Ten
  // seconds later it is displayed, and the third result has its turn despite the unknown grade
  // before it.
  runFor(4.2);
  EXPECT_TRUE(showsText(slot, "奖励1,000,000"));
  EXPECT_EQ(room.ownSeat()->purse().amount(), serverGold());
  EXPECT_EQ(displayedGold(room), serverGold() - 1'000'000);
  runFor(10);
  EXPECT_EQ(displayedGold(room), serverGold());
  EXPECT_TRUE(showsText(slot, "奖励25.5%大奖池"));
  EXPECT_EQ(room.ownSeat()->itemCount(kStar), stars + 2);
  runFor(12);
  EXPECT_EQ(data().player.displayedCount(kStar), stars + 2);
  EXPECT_EQ(room.seat(2)->purse().shownAmount(), kStartGold + 50);

  for (const int times : {2, 4, 10}) {
    // The callback refers to this local variable, so the 14 seconds must outlast the animation. It
    // has to come exactly once for each multiple.
    int ended = 0;
    showKingWin(room, {640, 360}, {*tables().fish.getRecordById(7), times, 5000, 0},
                [&] { ++ended; });
    runFor(14);
    EXPECT_EQ(ended, 1) << times;
  }
  EXPECT_TRUE(room.part<Coins>()->getChildren().empty());
}

}  // namespace
