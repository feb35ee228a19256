// What the server's record of a player does to what is known of him.
#include "test/PlayStage.h"

namespace {

using RoomState = PlayStage;
using Grow::GOLD, Grow::KELPORA_GROW_LOCK;

// For the skin, goodsValue is the second at which it expires, not a duration. Reading it as a
// duration would add it to the present time.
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
  // These records name only the seat. Missing fields must neither reset gold and items to 0 nor
  // apply the earlier values again, and a second round would reveal anything that adds up.
  for (int times = 0; times < 2; ++times)
    tell("kvor_player_info", {{"players", Value::list({{{"seat", 0}}})}});
  EXPECT_EQ(data().player.grow(GOLD), 20000);
  EXPECT_EQ(data().player.grow(skin), kNow / 1000 + 60) << "not a second longer";
  EXPECT_EQ(data().player.grow(KELPORA_GROW_LOCK), 3);
}

}  // namespace
