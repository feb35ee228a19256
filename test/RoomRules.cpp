// The rules of a room: its clock, its coordinates, and what it counts.
#include "engine/core/Clock.h"
#include "engine/core/Text.h"
#include "engine/sound/Audio.h"
#include "module/game/def/Grow.h"
#include "module/hall2/script/data/ShopData.h"
#include "module/kelpora/script/data/KelporaDef.h"
#include "module/kelpora/script/data/TableFish.h"
#include "module/kelpora/script/guns/ExpiryWatch.h"
#include "module/kelpora/script/room/Bounty.h"
#include "module/kelpora/script/room/RoomClock.h"
#include "module/kelpora/script/room/RoomData.h"
#include "module/kelpora/script/room/SkillEnergy.h"
#include "module/kelpora/script/utils/KelporaSoundManager.h"
#include "module/kelpora/script/wins/CoinStack.h"
#include "test/TablesFixture.h"

namespace {

using RoomRules = TablesFixture;

TEST(RoomClock, CorrectsSmallDifferencesSmoothly) {
  RoomClock clock;
  clock.advanceBy(1);
  EXPECT_EQ(clock.now(), 0) << "Before a room begins, the clock must not run.";
  clock.set(100);
  clock.advanceBy(1);
  // The clock stands at 101, so it is 0.2 s behind. It doesn't jump but runs a tenth faster: one
  // second adds 1.1, which gives 102.1. The next two seconds add only the 0.1 that is left, which
  // gives 104.2.
  clock.sync(101'200);  // 0.2 s ahead
  clock.advanceBy(1);
  EXPECT_NEAR(clock.now(), 102.1, 1e-9);
  clock.advanceBy(2);
  EXPECT_NEAR(clock.now(), 104.2, 1e-9);
  // The clock is now 0.1 s ahead. It runs a tenth slower instead of stepping back, so half a
  // second adds 0.45.
  clock.sync(104'100);  // never backwards
  clock.advanceBy(0.5);
  EXPECT_NEAR(clock.now(), 104.65, 1e-9);
  clock.sync(110'000);
  EXPECT_EQ(clock.now(), 110);
  // The second argument limits how old the message may be. The server's time is then between 107
  // and 110.1, and 110 fits, so nothing changes. With a limit of 1 s the latest possible time is
  // 108, and the clock goes back to it.
  clock.sync(107'000, 3.1);  // the message was delayed
  EXPECT_EQ(clock.now(), 110);
  clock.sync(107'000, 1);
  EXPECT_EQ(clock.now(), 108) << "The message can't be older than its request.";
  clock.advanceBy(-1);
  EXPECT_EQ(clock.now(), 108);
  EXPECT_EQ(clock.toRoomTime({}), 108) << "If a message has no time, this means now.";
  // A season begins at 0, whether the server's clock continues or restarts.
  for (const int serverMillis : {0, 110'000}) {
    clock.set(110);
    clock.restart();
    clock.advanceBy(1);
    // The first sync after a restart fixes the offset between the server's time and the room's.
    // Both 1000 and 111'000 mean second 1 here, and toRoomTime must use the same offset.
    clock.sync(serverMillis + 1000);
    EXPECT_NEAR(clock.now(), 1, 1e-9);
    EXPECT_NEAR(clock.toRoomTime(serverMillis + 3000), 3, 1e-9);
  }
}

TEST(FieldView, OwnGunIsAtLowerEdge) {
  struct Case {
    int ownSeat, seat;
    float height;
    Vec2 foot, center;
  };
  // The center is 50 further into the field than the foot. Seats 2 and 3 see the room upside down,
  // so their own gun is below too. A height of 600 cuts 60 from both edges of the 720 high field,
  // hence feet at 60 and 660.
  for (const Case& c : std::initializer_list<Case>{{0, 0, 720, {330, 0}, {330, 50}},
                                                   {0, 2, 720, {950, 720}, {950, 670}},
                                                   {2, 2, 720, {950, 0}, {950, 50}},
                                                   {2, 0, 720, {330, 720}, {330, 670}},
                                                   {3, 3, 600, {330, 60}, {330, 110}},
                                                   {1, 3, 600, {330, 660}, {330, 610}}}) {
    const FieldView sight(c.ownSeat, c.height);
    EXPECT_EQ(sight.gunFoot(c.seat), c.foot) << c.ownSeat << " sees " << c.seat;
    EXPECT_EQ(sight.gunCenter(c.seat), c.center) << c.ownSeat << " sees " << c.seat;
  }
  const FieldView above(3), below(0);
  EXPECT_EQ(above.flipForOwnSeat({100, 20}), (Vec2{100, 700}));
  EXPECT_EQ(above.flipForOwnSeat(above.flipForOwnSeat({100, 20})), (Vec2{100, 20}));
  EXPECT_EQ(above.flipAngleForOwnSeat(30), -30);
  EXPECT_NEAR(below.gunAngle(0, {330, 550}), 90, 1e-4);
  EXPECT_NEAR(below.gunAngle(2, {950, 170}), -90, 1e-4);
  // The muzzle is 70 from the center in the direction of the angle. But inFrontOf measures from
  // the foot: 720 - 200 = 520 for the upper gun.
  EXPECT_EQ(below.muzzle(0, 0), (Vec2{400, 50}));
  EXPECT_EQ(below.inFrontOf(2, 200), (Vec2{950, 520}));
  EXPECT_EQ(FieldView(0, 600).fieldNodeY(), -60);
}

TEST(TouchCircles, LieAlongTheFish) {
  using Circles = std::vector<TouchCircles::Circle>;
  // Without a list of radii there is one circle of half the height.
  EXPECT_EQ(TouchCircles({56, 62}, {}).circles(), (Circles{{0, 31}}));
  const TouchCircles chain({60, 20}, {10, 10, 10, 10});
  // The circles alternate between front and back, so four of them reach 20 forward but only 10
  // backward.
  EXPECT_EQ(chain.circles(), (Circles{{0, 10}, {10, 10}, {-10, 10}, {20, 10}}));
  // At 90 degrees the front points up. The foremost circle is at y 220 and contains 229, the
  // rearmost is at 190 and doesn't reach 175. The point at x 125 would be hit if the rotation were
  // ignored.
  EXPECT_TRUE(chain.touches({100, 200}, 90, {100, 229}));
  EXPECT_FALSE(chain.touches({100, 200}, 90, {100, 175}));
  EXPECT_FALSE(chain.touches({100, 200}, 90, {125, 200}));
}

TEST(CoinStack, StandsOverTheCatch) {
  EXPECT_EQ(coinStack(1)[0].offsetFromCatch, (Vec2{0, 55}));
  const auto stack = coinStack(10);
  // Coins fill a column from below before the next one begins: the second stands 40 above the
  // first, and the tenth is the upper one at the right edge.
  EXPECT_EQ(stack[0].offsetFromCatch, (Vec2{-80, 55}));
  EXPECT_EQ(stack[1].offsetFromCatch, (Vec2{-80, 95}));
  EXPECT_EQ(stack[9].offsetFromCatch, (Vec2{80, 95}));
}

TEST(Purse, DisplaysWinWhenItIsReleased) {
  Purse purse;
  purse.setServerTotal(1000);
  HeldBackWin firstWin = purse.holdBack(300), secondWin = purse.holdBack(200);
  EXPECT_EQ(purse.shownAmount(), 500);
  firstWin.release(100);
  // Only 200 of the 300 are left, so no more than this may be added: 500 + 300 = 800.
  firstWin.release(900);  // more than there is
  EXPECT_EQ(purse.shownAmount(), 800);
  // Assigning an empty win releases what the old one still held. A win that is dropped thus can't
  // keep coins hidden.
  secondWin = {};
  EXPECT_EQ(purse.shownAmount(), 1000);
  // This win outlives the purse it came from. It must not reduce what the new purse shows.
  const HeldBackWin previousWin = purse.holdBack(400);
  purse = Purse(50);
  EXPECT_EQ(purse.shownAmount(), 50);
  const HeldBackWin early = purse.holdBack(400);
  EXPECT_EQ(purse.shownAmount(), 50) << "No total includes this win yet.";
  EXPECT_EQ(early.amount(), 400) << "The win must be shown anyway.";
}

// The player has won 50. The new total arrives before the message about this, after it, or never.
TEST(Purse, CountsWinOnceWheneverTotalArrives) {
  for (const char* order : {"total win", "win total", "win"}) {
    Purse purse(1000);
    // This is taken after the purse got its first total. So add() can tell a total that arrived
    // since the request, which includes the win already, from an older one, to which 50 must be
    // added.
    const double requestTime = steadySeconds();
    for (const std::string& message : split(order, " "))
      message == "win" ? void(purse.add(50, requestTime)) : purse.setServerTotal(1050);
    EXPECT_EQ(purse.amount(), 1050) << order;
    const HeldBackWin win = purse.holdBack(50);
    EXPECT_EQ(purse.shownAmount(), 1000) << order;
  }
}

TEST_F(RoomRules, ShotCostDependsOnSkinPropAndWings) {
  SeatRecord seat;
  seat.purse().setServerTotal(1000);
  seat.cannonLevel = 100;
  EXPECT_EQ(seat.shotCost(), 100) << "without a skin";
  seat.skinId = Grow::KELPORA_GROW_GUN3;
  EXPECT_EQ(seat.shotCost(KelporaDef::ItemID::Prop_Lock), 100);
  // The extra cost needs both the skin and this prop; the lock leaves the price as it is.
  EXPECT_EQ(seat.shotCost(KelporaDef::ItemID::Prop_Violent), 200);
  seat.wing = {.id = Grow::WING_AYLX_ID, .level = 2};
  EXPECT_EQ(seat.shotCost(), 120);
  seat.wing.level = 0;
  EXPECT_EQ(seat.shotCost(), 100);

  // Coins that still fly can't pay for a shot, but they can for a skill.
  const HeldBackWin win = seat.purse().holdBack(995);
  // Of 1000 coins 995 are held back, so 5 are shown, which is less than the 10 for a shot. Skills
  // are checked against the full amount.
  seat.cannonLevel = 10;
  EXPECT_FALSE(seat.canPayShot());
  EXPECT_TRUE(seat.canPaySkill(KelporaDef::ESkill_ID_ChainLighting));
  EXPECT_TRUE(seat.canPaySkill(KelporaDef::ESkill_ID_Hook));
  EXPECT_FALSE(seat.canPaySkill(4711));
}

TEST_F(RoomRules, ItemsOfPlayerAreChangedInLobbyToo) {
  SeatRecord other, self;
  self.isSelf = true;
  other.setItemCount(Grow::KELPORA_GROW_LOCK, 5);
  EXPECT_EQ(data().player.count(Grow::KELPORA_GROW_LOCK), 0);
  self.setItemCount(Grow::KELPORA_GROW_LOCK, 7);
  EXPECT_EQ(data().player.count(Grow::KELPORA_GROW_LOCK), 7);
  EXPECT_EQ(self.itemCount(Grow::KELPORA_GROW_LOCK), 7);

  const int skin = Grow::KVOR_BRAVE_PIONNER_GUN, now = kNowMillis / 1000;
  struct Case {
    int64_t previousExpiry, newExpiry;
  };
  // For a skin the count is the second at which it expires. A won hour is added to the later of
  // now and the previous expiry: now + 100 becomes now + 3700. A permanent skin stays permanent.
  for (const Case& c :
       std::initializer_list<Case>{{0, now + kSecondsPerHour},
                                   {now - 5000, now + kSecondsPerHour},  // it had expired
                                   {now + 100, now + 3700},
                                   {ShopData::Permanent, ShopData::Permanent}}) {
    setItemCounts({{skin, c.previousExpiry}});
    self.addWonItem(skin, kSecondsPerHour).releaseAll();
    EXPECT_EQ(data().player.count(skin), c.newExpiry);
  }
}

TEST_F(RoomRules, PlayersSitDownAndLeave) {
  RoomData room;
  room.ownUserId = 7;
  ASSERT_TRUE(room.giveSeatToPlayer(2, 7) && room.giveSeatToPlayer(0, 8));
  EXPECT_EQ(room.ownSeatNumber, 2);
  EXPECT_TRUE(room.fieldViewFor(720).isUpsideDown());
  room.getPlayerInfo(0)->vipLevel = 5;
  EXPECT_EQ(room.giveSeatToPlayer(0, 8)->vipLevel, 5) << "This is the same player.";
  EXPECT_EQ(room.giveSeatToPlayer(0, 9)->vipLevel, 0) << "This is another player.";
  // Seats end at 3, and user 0 is nobody. Both give null, so callers must check the result.
  EXPECT_EQ(room.giveSeatToPlayer(4, 9), nullptr);
  EXPECT_EQ(room.giveSeatToPlayer(3, 0), nullptr);
  room.removePlayerInfo(2);
  EXPECT_EQ(room.ownSeatNumber, -1);
  EXPECT_EQ(room.getPlayerSelf(), nullptr);
}

TEST_F(RoomRules, BountyRanksByValueOfCatches) {
  const TableFish& fish = tables().fish;
  const int king = fish.getRecordByName("jinlongyuwang")->id, gold = 30;
  Bounty bounty;
  EXPECT_FALSE(bounty.countCatch(0, 1));
  // Seat 2 already has 4 of the 5 fish of kind 1.
  bounty.begin({{1, 5, 4}, {2, 5}, {gold, 1}}, 2);
  // Only one of these three still counts. Seat 2 then has 5 fish worth 10 in total, and further
  // ones are refused.
  EXPECT_TRUE(bounty.countCatch(2, 1, 3));
  EXPECT_FALSE(bounty.isFishNeeded(2, 1) || bounty.countCatch(2, 1));
  // The king isn't in the list by its own id. It counts for the entry of kind 30, and with the
  // value of that kind.
  EXPECT_TRUE(bounty.countCatch(0, king));
  EXPECT_TRUE(bounty.countCatch(1, 1, 5)) << "Seat 1 now has as much as seat 2.";
  const auto ranking = bounty.ranking();
  ASSERT_EQ(ranking.size(), 3u);
  EXPECT_TRUE(ranking[0].seatNumber == 0 &&
              ranking[0].catchValue == fish.getRecordById(gold)->baseValue);
  EXPECT_TRUE(ranking[1].rank == 2 && ranking[2].rank == 2 && ranking[1].catchValue == 10);
  bounty.end();
  EXPECT_TRUE(!bounty.isRunning() && bounty.ranking().empty());
}

TEST_F(RoomRules, EnergyIsLimitedByCannonLevel) {
  SkillEnergy energy{.coinsPerPoint = 100};
  energy.addShot(1000);
  EXPECT_EQ(energy.points, 0) << "Without an unlocked skill there must be no energy.";
  setItemCounts({{Grow::KELPORA_GROW_GUNMAX, 300}});
  energy.addShot(250);
  energy.addShot(60);
  // 250 + 60 = 310 coins make 3 points and leave 10 for the next shot. The 1000 coins from before
  // the unlocking have left nothing.
  EXPECT_TRUE(energy.points == 3 && energy.coinRemainder == 10);
  energy.addShot(1'000'000);
  // At the limit the remainder is dropped too, so no coins are saved up for later.
  EXPECT_TRUE(energy.points == 100 && energy.coinRemainder == 0);
  energy.use(150);
  // A price of 0 must not lead to a division; it gives no energy.
  energy.coinsPerPoint = 0;
  energy.addShot(1000);
  EXPECT_EQ(energy.points, 0);
}

TEST_F(RoomRules, ExpiredItemIsTakenOffOnce) {
  int worn = Grow::WING_WILD_ID, removals = 0;
  ExpiryWatch watch;
  watch.watch([&] { return worn; }, [&] { ++removals; });
  const auto removalsWith = [&](int64_t ends) {
    setItemCounts({{Grow::WING_WILD_ID, ends}});
    watch.check();
    return removals;
  };
  EXPECT_EQ(removalsWith(ShopData::Permanent), 0);
  // An expiry of 0 doesn't count as a time in the past.
  EXPECT_EQ(removalsWith(0), 0);
  EXPECT_EQ(removalsWith(kNowMillis / 1000 + 5), 0);
  EXPECT_EQ(removalsWith(kNowMillis / 1000 - 1), 1);
  EXPECT_EQ(removalsWith(kNowMillis / 1000 - 1), 1);
  // Taking the item off makes the watch forget that it has reported it. When it is worn again, the
  // same expiry is reported a second time.
  worn = 0;
  watch.check();
  worn = Grow::WING_WILD_ID;
  EXPECT_EQ(removalsWith(kNowMillis / 1000 - 1), 2);
}

TEST_F(RoomRules, BossMusicEndsWithTheLastBoss) {
  KelporaSoundManager manager;
  const auto plays = [](const char* name) {
    return audio().musicFile() == sounds().getFullPathName(name);
  };
  sounds().playBg("HuangJinHaiWan");
  auto firstBoss = sounds().playBossBgSound(), secondBoss = sounds().playBossBgSound();
  EXPECT_TRUE(plays("BossZhan"));
  // During a boss fight this music is only remembered. It starts when the last of the two handles
  // is released.
  sounds().playBg("VipCoupon");
  firstBoss.reset();
  EXPECT_TRUE(plays("BossZhan"));
  secondBoss.reset();
  EXPECT_TRUE(plays("VipCoupon"));
  firstBoss = sounds().playBossBgSound();
  // After this, a handle that is released late must not start the remembered music again.
  sounds().clearSoundData();
  firstBoss.reset();
  EXPECT_EQ(audio().musicFile(), "");
}

}  // namespace
