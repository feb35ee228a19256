// How the server's records of players change what the client knows about them.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/weapons/GoldenEggs.h"
#include "test/RoomFixture.h"

namespace {

using RoomState = RoomFixture;
using Grow::GOLD, Grow::KELPORA_GROW_LOCK;

TEST_F(RoomState, RecordChangesOnlyFieldsThatItHas) {
  openRoomAt(0);
  const int skin = Grow::KVOR_BRAVE_PIONNER_GUN;
  serverSends("kvor_player_info",
              {{"players", Value::list({{{"seat", 0},
                                         {"gold", 20000},
                                         {"cannonPower", 0},
                                         {"energySkill", {{"accEnergy", 30}}},
                                         {"goodsType", Value::list({skin, KELPORA_GROW_LOCK})},
                                         {"goodsValue", Value::list({kNow / 1000 + 60, 3})}}})}});
  for (int i = 0; i < 2; ++i)
    serverSends("kvor_player_info", {{"players", Value::list({{{"seat", 0}}})}});
  EXPECT_EQ(data().player.grow(GOLD), 20000);
  EXPECT_EQ(data().player.grow(skin), kNow / 1000 + 60) << "The skin must not last longer.";
  EXPECT_EQ(data().player.grow(KELPORA_GROW_LOCK), 3);
}

// When the game returns from the background, earlier catches have no animation, but their coins
// count.
TEST_F(RoomState, GoldCountsBeforeNextState) {
  const Room& room = openRoomAt(0);
  serverSends("forground");
  for (const int64_t win : {500, 800})
    serverSends("kvor_fish_catch",
                {{"seat", 0}, {"gold", kGold + win}, {"fishId", Value::list({1})}});
  EXPECT_EQ(room.ownSeat()->purse().shown(), kGold + 800);
  EXPECT_EQ(data().player.grow(GOLD), kGold + 800);
}

// The totals in the state include what was won in the background, but nothing that is won later.
TEST_F(RoomState, WinRightAfterReturnCounts) {
  Room& room = openRoomAt(0);
  serverSends("forground");
  serverSends("kvor_fish_catch",
              {{"seat", 0}, {"gold", kGold + 800}, {"fishId", Value::list({1})}});
  serverSends("kvor_init_game", {{"curTime", 100'000}});
  serverSends("kvor_player_info",
              {{"players", Value::list({{{"seat", 0},
                                         {"gold", kGold + 800},
                                         {"goodsType", Value::list({KELPORA_GROW_LOCK})},
                                         {"goodsValue", Value::list({3})}}})}});
  room.ownSeat()->addWonItem(KELPORA_GROW_LOCK, 2).releaseAll();
  room.addGold(*room.ownSeat(), 500);
  EXPECT_EQ(room.ownSeat()->item(KELPORA_GROW_LOCK), 5);
  EXPECT_EQ(room.ownSeat()->purse().amount(), kGold + 1300);
}

// The server sends the same message again, but everything was removed meanwhile.
TEST_F(RoomState, CaughtEggIsShownAgainAfterReturn) {
  const Room& room = openRoomAt(0);
  const Value egg{{"seat", 0}, {"eggId", 7}, {"residueTime", 9000}};
  serverSends("fish_egg_catch", egg);
  serverSends("forground");
  serverSends("fish_egg_catch", egg);
  EXPECT_EQ(room.part<GoldenEggs>()->getChildren().size(), 1u);
}

// The state of the room may arrive before the player has his seat again, and again afterwards.
TEST_F(RoomState, EggForEmptySeatIsIgnored) {
  Room& room = openRoomAt(0);
  const Value egg{{"seat", 0}, {"eggId", 7}, {"residueTime", 9000}};
  room.roomData.removePlayerInfo(0);
  serverSends("fish_egg_catch", egg);
  EXPECT_TRUE(room.part<GoldenEggs>()->getChildren().empty());
  room.roomData.sit(0, playerAt(0));
  serverSends("fish_egg_catch", egg);
  EXPECT_EQ(room.part<GoldenEggs>()->getChildren().size(), 1u);
}

// Otherwise auto-fire and props would go on shooting without a connection.
TEST_F(RoomState, GunsStopWithoutConnection) {
  Room& room = openRoomAt(0);
  room.part<Guns>()->autoFire = true;
  serverSends(
      "kvor_user_prop",
      {{"seat", 0}, {"propType", KELPORA_GROW_LOCK}, {"startTime", 100'000}, {"lifeTime", 20'000}});
  EXPECT_EQ(room.ownSeat()->runningProp, KELPORA_GROW_LOCK);
  serverSends("disconnect");
  runFor(0.1);
  EXPECT_FALSE(room.part<Guns>()->autoFire);
  EXPECT_EQ(room.ownSeat()->runningProp, 0);
}

}  // namespace
