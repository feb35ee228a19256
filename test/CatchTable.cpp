// What is caught in a room, by whom, and what he gets for it; ScenarioTest.h tells of the columns.
#include "test/ScenarioTest.h"

namespace {

const Scenario kRows[] = {
    // A tenth of a gold fish fills the lottery of who has caught it, and the coins are his alone
    {.at = "room 1",
     .steps = {"catch 26", "3"},
     .seen = {"OwnWallet/Text_gold 29000", "Wallet/Text_gold 0", "Image_charge/Text_count 1/5",
              "Text_jackpot 1000"}},
    {.at = "room 1",
     .steps = {"catch 26 1", "3", "Button_charge"},
     .seen = {"OwnWallet/Text_gold 20000", "Wallet/Text_gold 900", "Image_charge/Text_count 0/5"}},
    // A great one has a plate with his name, a greater one more of it
    {.at = "room 1",
     .steps = {"catch 18", "0.5"},
     .seen = {"amount 3500"},
     .played = {"middlePlate"}},
    {.at = "room 1",
     .steps = {"catch 25", "0.5"},
     .seen = {"title 鲸鱼", "amount 8000"},
     .played = {"bigPlate"}},
    // An own boss is celebrated, that of a neighbour has his plate only
    {.at = "room 1",
     .steps = {"catch 32", "3"},
     .seen = {"OwnWallet/Text_gold 40000", "amount 20000"},
     .played = {"bossSign", "greatPlate", "bossWon"}},
    // His plate tells no other sum than the trophy beside it
    {.at = "room 1",
     .steps = {"catch 32", "2.8"},
     .seen = {"WinAnimations/amount 20000", "Coins/amount 20000"}},
    {.at = "room 1",
     .steps = {"catch 32 1", "3"},
     .seen = {"OwnWallet/Text_gold 20000", "Wallet/Text_gold 2000"},
     .played = {"greatPlate", "!bossWon"}},
    // What he leaves is the player's: goods, a fish of the lottery that died with him, a pack
    {.at = "room 1",
     .steps = {R"(server kvor_create_type_fish {"fishId": [9001, 9002], "kindId": [32, 27],
                  "type": ["@EFT_Boss", "@EFT_Gold"], "aiId": [1, 1], "x": [64000, 60000],
                  "y": [30000, 40000], "activedTime": ["$time", "$time"]})",
               R"(server kvor_boss_fish_catch {"seat": "$seat", "gold": "$gold+5000",
                  "bossType": 1, "bulletLevel": 10, "fishId": [9001], "dropGoodsInfo": [
                    {"goodsId": "@DIAMOND", "goodsCnt": 7},
                    {"goodsId": "@KELPORA_GROW_ICE", "goodsCnt": 3}],
                  "lotteryFishCatch": [{"fishId": 9002, "fishGold": 800, "lotteryFee": 5}],
                  "dropBossFatwa": true})",
               "3"},
     .seen = {"OwnWallet/Text_gold 25000", "OwnWallet/Text_diamond 195",
              "icon_frozenSkill/Text_count 23", "GoodsRow x3", "Image_charge/Text_count 1/5"},
     .played = {"ownLotteryPlate", "card"}},
    // A boss that loses his armour pays, and lives on
    {.at = "room 1",
     .steps = {R"(server kvor_create_type_fish {"fishId": [9001], "kindId": [33], "aiId": [1],
                  "type": ["@EFT_Boss"], "x": [64000], "y": [30000], "activedTime": ["$time"]})",
               R"(server kvor_boss_drop_scale {"seat": 1, "gold": 5000, "bossId": 9001,
                  "scaleValue": 1200})"},
     .seen = {"Wallet/Text_gold 5000", "amount 1200", "Fish=*santoulong"},
     .played = {"armour"}},
    // The bomb, whoever has caught it; the eel takes others along
    {.at = "room 1", .steps = {"catch 38", "1"}, .played = {"fuse", "bomb", "BombAnimEffect.mp3"}},
    {.at = "room 1", .steps = {"catch 38 1", "1"}, .played = {"fuse", "bomb", "!jackpot"}},
    {.at = "room 1", .steps = {"6", "catch 17", "1"}, .played = {"eel", "bolt", "jackpot"}},
    // The hole closes before it pays
    {.at = "room 2",
     .steps = {"catch 55", "5"},
     .seen = {"OwnWallet/Text_gold 36000"},
     .played = {"blackHole", "bigPlate"}},
    // A fish of bubbles tells what it is worth by now; one of fragments leaves them
    {.at = "room 1",
     .steps = {R"(server kvor_create_type_fish {"fishId": [9001, 9002], "kindId": [57, 62],
                  "type": ["@EFT_Bubble", "@EFT_Fragment"], "scoreValue": [20, 0], "aiId": [1, 1],
                  "x": [64000, 60000], "y": [30000, 40000], "activedTime": ["$time", "$time"]})",
               R"(server fish_bubble_update_score {"fishId": 9001, "scoreValue": 85})",
               R"(server fish_fragment_catch {"seat": "$seat", "gold": "$gold+300", "fishId": 9002,
                  "fishGold": 300, "growId": ["@SILVER_FRAGMENTS_ID"], "growValue": [4]})",
               "Button_shell", "2"},
     .seen = {"Fish x85", "OwnWallet/Text_gold 20300", "Button_shell_3/Text_count 4"}},
};

INSTANTIATE_TEST_SUITE_P(Catches, ScenarioTest, testing::ValuesIn(kRows), nameOfRow);

}  // namespace
