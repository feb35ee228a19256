// The room, by what happens in it; SeenTable.h tells of the columns.
#include "test/SeenTable.h"

namespace {

const SeenRow kRows[] = {
    // Each zone has its music
    {.at = "room 1", .played = {"2-BGM_kvor-hjhw.mp3"}},
    {.at = "room 2", .played = {"3-BGM_kvor-shdj.mp3"}},
    // A boss comes with a banner and his own music; his catch is celebrated
    {.at = "room 1",
     .steps = {R"(server kvor_create_type_fish {"fishId": [9001], "kindId": [32], "aiId": [1],
                  "type": ["@EFT_Boss"], "x": [0], "y": [30000], "activedTime": ["$time"]})",
               "1"},
     .seen = {"name 纳迦"},
     .played = {"bossComes", "6-BGM_kvor-boss.mp3"}},
    {.at = "room 1", .steps = {"catch 32", "3"}, .played = {"bossSign", "greatPlate", "bossWon"}},
    // The bomb, whoever has caught it
    {.at = "room 1", .steps = {"catch 38", "1"}, .played = {"fuse", "bomb", "BombAnimEffect.mp3"}},
    {.at = "room 1", .steps = {"catch 38 1", "1"}, .played = {"fuse", "bomb", "!bossWon"}},
    {.at = "room 1",
     .steps = {R"(server fish_player_upgrade_award {"seat": "$seat", "playerLevel": 8,
                  "awardGrowId": ["@DIAMOND"], "awardGrowCnt": [20]})",
               "1"},
     .seen = {"levelup/level 8"},
     .played = {"levelUp", "UpgradeEffect.mp3"}},
    {.at = "room 1",
     .steps = {"icon_frozenSkill", "1"},
     .sent = {"kvor_user_prop propType=1001002 …"},
     .played = {"IceEffect.mp3"}},
};

INSTANTIATE_TEST_SUITE_P(Rooms, SeenTable, testing::ValuesIn(kRows), nameOfRow);

}  // namespace
