// What the server's record of a player does to what is known of him.
#include "module/game/def/Grow.h"
#include "module/kelpora/script/guns/Guns.h"
#include "module/kelpora/script/weapons/GoldenEggs.h"
#include "test/PlayStage.h"

namespace {

using RoomState = PlayStage;
using Grow::GOLD, Grow::KELPORA_GROW_LOCK;

TEST_F(RoomState, ARecordChangesOnlyWhatItTells) {
  sit(0);
  const int skin = Grow::KVOR_BRAVE_PIONNER_GUN;
  tell("kvor_player_info",
       {{"players", Value::list({{{"seat", 0},
                                  {"gold", 20000},
                                  {"cannonPower", 0},
                                  {"energySkill", {{"accEnergy", 30}}},
                                  {"goodsType", Value::list({skin, KELPORA_GROW_LOCK})},
                                  {"goodsValue", Value::list({kNow / 1000 + 60, 3})}}})}});
  for (int times = 0; times < 2; ++times)
    tell("kvor_player_info", {{"players", Value::list({{{"seat", 0}}})}});
  EXPECT_EQ(data().player.grow(GOLD), 20000);
  EXPECT_EQ(data().player.grow(skin), kNow / 1000 + 60) << "not a second longer";
  EXPECT_EQ(data().player.grow(KELPORA_GROW_LOCK), 3);
}

// Back from the background, what was said meanwhile has no show; the coins are there all the same.
TEST_F(RoomState, GoldCountsBeforeTheNextState) {
  const Room& room = sit(0);
  tell("forground");
  for (const int64_t more : {500, 800})
    tell("kvor_fish_catch", {{"seat", 0}, {"gold", kGold + more}, {"fishId", Value::list({1})}});
  EXPECT_EQ(room.own()->purse().shown(), kGold + 800);
  EXPECT_EQ(data().player.grow(GOLD), kGold + 800);
}

// The state's counts hold what was won while he was away, and nothing that is won from then on.
TEST_F(RoomState, AWinRightAfterAReturnCounts) {
  Room& room = sit(0);
  tell("forground");
  tell("kvor_fish_catch", {{"seat", 0}, {"gold", kGold + 800}, {"fishId", Value::list({1})}});
  tell("kvor_init_game", {{"curTime", 100'000}});
  tell("kvor_player_info",
       {{"players", Value::list({{{"seat", 0},
                                  {"gold", kGold + 800},
                                  {"goodsType", Value::list({KELPORA_GROW_LOCK})},
                                  {"goodsValue", Value::list({3})}}})}});
  room.own()->win(KELPORA_GROW_LOCK, 2).giveBack();
  room.addGold(*room.own(), 500);
  EXPECT_EQ(room.own()->item(KELPORA_GROW_LOCK), 5);
  EXPECT_EQ(room.own()->purse().count(), kGold + 1300);
}

// The same words again, but all was put away meanwhile.
TEST_F(RoomState, WhatIsInHandIsToldAnew) {
  const Room& room = sit(0);
  const Value egg{{"seat", 0}, {"eggId", 7}, {"residueTime", 9000}};
  tell("fish_egg_catch", egg);
  tell("forground");
  tell("fish_egg_catch", egg);
  EXPECT_EQ(room.part<GoldenEggs>()->getChildren().size(), 1u);
}

// The room's state may come before he has his seat again, and once more when he has.
TEST_F(RoomState, AnEggIsNotToldToAnEmptySeat) {
  Room& room = sit(0);
  const Value egg{{"seat", 0}, {"eggId", 7}, {"residueTime", 9000}};
  room.roomData.removePlayerInfo(0);
  tell("fish_egg_catch", egg);
  EXPECT_TRUE(room.part<GoldenEggs>()->getChildren().empty());
  room.roomData.sit(0, playerAt(0));
  tell("fish_egg_catch", egg);
  EXPECT_EQ(room.part<GoldenEggs>()->getChildren().size(), 1u);
}

// A gun that fires by itself, or under a prop, would go on for as long as there is no line.
TEST_F(RoomState, GunsRestWithoutALine) {
  Room& room = sit(0);
  room.part<Guns>()->autoFire = true;
  tell(
      "kvor_user_prop",
      {{"seat", 0}, {"propType", KELPORA_GROW_LOCK}, {"startTime", 100'000}, {"lifeTime", 20'000}});
  EXPECT_EQ(room.own()->runningProp, KELPORA_GROW_LOCK);
  tell("disconnect");
  pass(0.1);
  EXPECT_FALSE(room.part<Guns>()->autoFire);
  EXPECT_EQ(room.own()->runningProp, 0);
}

}  // namespace
