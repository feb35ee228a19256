// Catches in a room: what the player gets, and what he sees. ScenarioTest.h explains the columns.
#include "test/ScenarioTest.h"

namespace {

const Scenario kRows[] = {
    // A tenth of a gold fish goes into the lottery of the player who has caught it. Only this
    // player gets the coins
    {.at = "room 1",
     .steps = {"catch 26", "3"},
     .seen = {"OwnWallet/Text_gold 29000", "Wallet/Text_gold 0", "Image_charge/Text_count 1/5",
              "Text_jackpot 1000"}},
    {.at = "room 1",
     .steps = {"catch 26 1", "3", "Button_charge"},
     .seen = {"OwnWallet/Text_gold 20000", "Wallet/Text_gold 900", "Image_charge/Text_count 0/5"}},
    // A valuable fish is shown on a plate, a very valuable one on a larger plate with its name
    {.at = "room 1",
     .steps = {"catch 18", "0.5"},
     .seen = {"amount 3500"},
     .played = {"middlePlate"}},
    {.at = "room 1",
     .steps = {"catch 25", "0.5"},
     .seen = {"title 鲸鱼", "amount 8000"},
     .played = {"bigPlate"}},
    // A boss is celebrated if the player has caught it. If a neighbour has, only the plate appears
    {.at = "room 1",
     .steps = {"catch 32", "3"},
     .seen = {"OwnWallet/Text_gold 40000", "amount x2万"},
     .played = {"bossSign", "greatPlate", "bossWon"}},
    // The plate shows the same sum as the panel in the middle
    {.at = "room 1",
     .steps = {"catch 32", "2.8"},
     .seen = {"WinAnimations/amount x2万", "Coins/amount 20000"}},
    {.at = "room 1",
     .steps = {"catch 32 1", "3"},
     .seen = {"OwnWallet/Text_gold 20000", "Wallet/Text_gold 2000"},
     .played = {"greatPlate", "!bossWon"}},
    // The player gets what a boss brings: items, a lottery fish that died with it, a gift pack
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
    // A boss that loses its armour pays, and stays alive
    {.at = "room 1",
     .steps = {R"(server kvor_create_type_fish {"fishId": [9001], "kindId": [33], "aiId": [1],
                  "type": ["@EFT_Boss"], "x": [64000], "y": [30000], "activedTime": ["$time"]})",
               R"(server kvor_boss_drop_scale {"seat": 1, "gold": 5000, "bossId": 9001,
                  "scaleValue": 1200})"},
     .seen = {"Wallet/Text_gold 5000", "amount 1200", "Fish=*santoulong"},
     .played = {"armour"}},
    // The bomb explodes, whoever has caught it. The eel kills other fish, too
    {.at = "room 1", .steps = {"catch 38", "1"}, .played = {"fuse", "bomb", "BombAnimEffect.mp3"}},
    {.at = "room 1", .steps = {"catch 38 1", "1"}, .played = {"fuse", "bomb", "!jackpot"}},
    {.at = "room 1", .steps = {"6", "catch 17", "1"}, .played = {"eel", "bolt", "jackpot"}},
    // The black hole closes before it pays
    {.at = "room 2",
     .steps = {"catch 55", "5"},
     .seen = {"OwnWallet/Text_gold 36000"},
     .played = {"blackHole", "bigPlate"}},
    // A bubble fish shows its current value. A fragment fish drops fragments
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
