// Bonus games that start with a catch. They have to show what the server has drawn, which the
// "facts" of a row can set. ScenarioTest.h explains the columns.
#include "test/ScenarioTest.h"

namespace {

const Scenario kRows[] = {
    {.at = "room 1",
     .given = R"({"facts": {"treasure": 7}})",
     .steps = {"catch 74", "1", "Panel_needle", "3.5"},
     .seen = {"Text_times@Image_pointer 300倍"},
     .played = {"coins"}},
    // Two rings and the picture in their middle: thunder beads, three times as many, and a holy one
    {.at = "room 12",
     .given = R"({"facts": {"bead": 4, "beadTimes": 3}})",
     .steps = {"catch 92", "2", "Button_begin", "5"},
     .seen = {"Image_icon@Image_orn1 Items/bead_thunder.png", "Text_num@Image_orn1 x3",
              "Text_word@Image_orn1 x2", "Text_holy 1"}},
    // Six reels, and five smaller ones in the inner hall
    {.at = "room 10",
     .steps = {"catch 49", "2", "Button_spin", "4", "Button_spin", "1.5"},
     .seen = {"Panel_big/Text_digit#3 1", "Panel_big/Text_digit#4 2", "Panel_little/Text_digit#3 1",
              "Panel_little/Text_digit#4 8", "Image_more"}},
    // Each bead multiplies the conches
    {.at = "room 10",
     .steps = {"catch 84", "1", "Button_begin", "5"},
     .seen = {"Text_times 100倍", "Text_times#4 10倍", "Text_chain 4连", "Text_base 3",
              "Text_sum 190", "Text_all 570"}},
    {.at = "room 10", .steps = {"catch 83", "1", "Button_begin", "3"}, .seen = {"Text_times 40倍"}},
    // A sum of nine is "big". The player has bet on this and wins his stake
    {.at = "room 10",
     .given = R"({"facts": {"diceOne": 3, "diceTwo": 6}})",
     .steps = {"catch 48", "1", "Panel_big", "5"},
     .seen = {"dice_1 *3d.png", "dice_2 *6d.png", "Text_outcome 大", "Text_times 1倍",
              "Text_won +120", "Text_title 恭喜获胜"}},
    // There are seven stars. The kun, a huge fish, swallows the fourth one and the fish around it
    {.at = "room 1",
     .steps = {"catch 98", "3.5", "Button_swallow", "3.5"},
     .seen = {"Text_times 40倍", "!Text_times#2"}},
    {.at = "room 1",
     .steps = {"catch 98", "3.5", "Button_swallow", "7"},
     .seen = {"!Text_times", "Text_star 40", "Text_swallowed 200", "Text_total 240"}},
    // The kun's sky gun goes to the winner, who can have another seat by then
    {.at = "room 1",
     .steps =
         {"catch 98", "3.5",
          R"(server add_game_player_info {"playerInfoList": [{"seat": 2, "playerId": "$player"}]})",
          R"(server kvor_player_info {"players": [{"seat": 2}]})", "Button_swallow", "6",
          "Panel_chest", "Button_swallow", "0.5", "1"},
     .seen = {"Text_prompt"}},
    // The first prize is in the egg that is smashed first
    {.at = "room 1",
     .steps = {"catch 54", "2.5", "GoldenEggs/Button", "1", "Button_egg#3", "1", "Button_egg#1",
               "1"},
     .seen = {"Panel_egg#3 2000", "Panel_egg Items/diamond.png", "Panel_egg x5"}},
    // The player chooses the second load for the octopus
    {.at = "room 1",
     .steps = {"catch 100", "1.5", "Button_select#2", "12"},
     .seen = {"Panel_loaded *huoWu_3.png", "Panel_loaded/Text_change -10%",
              "Panel_loaded/Text_change#3 +10%", "Panel_won Items/*"}},
    {.at = "room 1",
     .steps = {"catch 39", "1", "Panel_touch", "2"},
     .seen = {"CurrentAwardView Items/diamond.png", "CurrentAwardView x5"},
     .opened = "CurrentAwardView"},

    // The games of the gods: a wheel, reels, cards, dice, hands of cards
    {.at = "room 11",
     .given = R"({"facts": {"god": 1, "godTimes": 777}})",
     .steps = {"catch 89", "4", "But_getAward", "7"},
     .seen = {"Text_times@Image_zhiZhen 777倍", "Text_beiLv x777倍"}},
    {.at = "room 11",
     .given = R"({"facts": {"god": 2}})",
     .steps = {"catch 89", "4", "But_getAward", "5"},
     .seen = {"Panel_pan#4 Items/coin.png", "Panel_pan#5 Items/edict.png", "Text_jiFenCount x5"}},
    {.at = "room 11",
     .given = R"({"facts": {"god": 3}})",
     .steps = {"catch 89", "4", "Panel_pai#5", "Panel_pai#2", "Panel_pai#6"},
     .seen = {"Panel_pai#5 x20万", "Panel_pai#2 未中奖", "Panel_pai#6 x2"}},
    {.at = "room 11",
     .given = R"({"facts": {"god": 4}})",
     .steps = {"catch 89", "4", "But_getAward", "2"},
     .seen = {"Image_touZi1 diceui/3d.png", "Image_touZi2 diceui/5d.png"}},
    {.at = "room 11",
     .given = R"({"facts": {"god": 6}})",
     .steps = {"catch 89", "4", "But_fanPai#3", "3"},
     .seen = {"Panel_array 已送出", "Panel_array#3 Q", "Panel_array#3 600倍金币"}},
    {.at = "room 1",
     .steps = {R"(server kvor_create_type_fish {"fishId": [9001], "kindId": [100]})",
               R"(server fish_octopus_catch {"seat": "$seat", "fishId": [9001], "bulletLevel": 10,
                  "goldMulti": 9, "specialGrowId": ["@GOLD"], "specialGrowValue": [900],
                  "itemGroup": [{"groupId": 1, "items": [{"itemId": 1, "originalValue": 1000,
                    "realValue": 900, "rateAll": -10}]}]})",
               "1.5", "Button_select", "3"},
     .seen = {"Text_before 原价：1000", "Text_total 现价：900"}},
};

INSTANTIATE_TEST_SUITE_P(Plays, ScenarioTest, testing::ValuesIn(kRows), nameOfRow);

}  // namespace
