// How the server's records of players change what the client knows about them.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/weapons/GoldenEggs.h"
#include "test/RoomFixture.h"

namespace {

using RoomState = RoomFixture;
using Grow::GOLD, Grow::KELPORA_GROW_LOCK;

TEST_F(RoomState, RecordChangesOnlyFieldsThatItHas) {
  openRoomFromSeat(0);
  const int skin = Grow::KVOR_BRAVE_PIONNER_GUN;
  sendToRooms(
      "kvor_player_info",
      {{"players", Value::list({{{"seat", 0},
                                 {"gold", 20000},
                                 {"cannonPower", 0},
                                 {"energySkill", {{"accEnergy", 30}}},
                                 {"goodsType", Value::list({skin, KELPORA_GROW_LOCK})},
                                 {"goodsValue", Value::list({kNowMillis / 1000 + 60, 3})}}})}});
  for (int i = 0; i < 2; ++i)
    sendToRooms("kvor_player_info", {{"players", Value::list({{{"seat", 0}}})}});
  EXPECT_EQ(data().player.count(GOLD), 20000);
  EXPECT_EQ(data().player.count(skin), kNowMillis / 1000 + 60) << "The skin must not last longer.";
  EXPECT_EQ(data().player.count(KELPORA_GROW_LOCK), 3);
}

// When the game returns from the background, earlier catches have no animation, but their coins
// count.
TEST_F(RoomState, GoldCountsBeforeNextState) {
  const Room& room = openRoomFromSeat(0);
  sendToRooms("forground");
  for (const int64_t win : {500, 800})
    sendToRooms("kvor_fish_catch",
                {{"seat", 0}, {"gold", kStartGold + win}, {"fishId", Value::list({1})}});
  EXPECT_EQ(room.ownSeat()->purse().shownAmount(), kStartGold + 800);
  EXPECT_EQ(data().player.count(GOLD), kStartGold + 800);
}

// The totals in the state include what was won in the background, but nothing that is won later.
TEST_F(RoomState, WinRightAfterReturnCounts) {
  Room& room = openRoomFromSeat(0);
  sendToRooms("forground");
  sendToRooms("kvor_fish_catch",
              {{"seat", 0}, {"gold", kStartGold + 800}, {"fishId", Value::list({1})}});
  sendToRooms("kvor_init_game", {{"curTime", 100'000}});
  sendToRooms("kvor_player_info",
              {{"players", Value::list({{{"seat", 0},
                                         {"gold", kStartGold + 800},
                                         {"goodsType", Value::list({KELPORA_GROW_LOCK})},
                                         {"goodsValue", Value::list({3})}}})}});
  room.ownSeat()->addWonItem(KELPORA_GROW_LOCK, 2).releaseAll();
  room.addGold(*room.ownSeat(), 500);
  EXPECT_EQ(room.ownSeat()->itemCount(KELPORA_GROW_LOCK), 5);
  EXPECT_EQ(room.ownSeat()->purse().amount(), kStartGold + 1300);
}

// The server sends the same message again, but everything was removed meanwhile.
TEST_F(RoomState, CaughtEggIsShownAgainAfterReturn) {
  const Room& room = openRoomFromSeat(0);
  const Value egg{{"seat", 0}, {"eggId", 7}, {"residueTime", 9000}};
  sendToRooms("fish_egg_catch", egg);
  sendToRooms("forground");
  sendToRooms("fish_egg_catch", egg);
  EXPECT_EQ(room.part<GoldenEggs>()->getChildren().size(), 1u);
}

// The state of the room may arrive before the player has his seat again, and again afterwards.
TEST_F(RoomState, EggForEmptySeatIsIgnored) {
  Room& room = openRoomFromSeat(0);
  const Value egg{{"seat", 0}, {"eggId", 7}, {"residueTime", 9000}};
  room.roomData.removePlayerInfo(0);
  sendToRooms("fish_egg_catch", egg);
  EXPECT_TRUE(room.part<GoldenEggs>()->getChildren().empty());
  room.roomData.giveSeatToPlayer(0, playerIdAtSeat(0));
  sendToRooms("fish_egg_catch", egg);
  EXPECT_EQ(room.part<GoldenEggs>()->getChildren().size(), 1u);
}

// Otherwise auto-fire and props would go on shooting without a connection.
TEST_F(RoomState, GunsStopWithoutConnection) {
  Room& room = openRoomFromSeat(0);
  room.part<Guns>()->isAutoFireOn = true;
  sendToRooms(
      "kvor_user_prop",
      {{"seat", 0}, {"propType", KELPORA_GROW_LOCK}, {"startTime", 100'000}, {"lifeTime", 20'000}});
  EXPECT_EQ(room.ownSeat()->runningPropId, KELPORA_GROW_LOCK);
  sendToRooms("disconnect");
  runFor(0.1);
  EXPECT_FALSE(room.part<Guns>()->isAutoFireOn);
  EXPECT_EQ(room.ownSeat()->runningPropId, 0);
}

}  // namespace
