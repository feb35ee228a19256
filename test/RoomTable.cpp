// The room: guns and what they cost, what stands around them, tasks and races; SeenTable.h tells of
// the columns. What is caught is in CatchTable.cpp, what is in hand in WeaponTable.cpp.
#include "test/SeenTable.h"

namespace {

const SeenRow kRows[] = {
    // Each zone has its music
    {.at = "room 1", .played = {"2-BGM_kvor-hjhw.mp3"}},
    {.at = "room 2", .played = {"3-BGM_kvor-shdj.mp3"}},
    // A boss comes with a banner and his own music
    {.at = "room 1",
     .steps = {R"(server kvor_create_type_fish {"fishId": [9001], "kindId": [32], "aiId": [1],
                  "type": ["@EFT_Boss"], "x": [0], "y": [30000], "activedTime": ["$time"]})",
               "1"},
     .seen = {"name 纳迦"},
     .played = {"bossComes", "6-BGM_kvor-boss.mp3"}},
    // The tide takes the fish away
    {.at = "room 1",
     .steps = {"6", "server kvor_scene_change {}", "2.5"},
     .seen = {"!Fish"},
     .played = {"tide"}},
    {.at = "room 3",
     .given = R"({"has": {"KELPORA_GROW_GUNMAX": 1000}})",
     .steps = {R"(server kvor_world_boss_start {"first": true, "residueTime": 90000})"},
     .seen = {"PhoenixButton 01:*"}},

    // --- Guns ---
    // Five shots a second, where the finger is, at what the cannon's level costs
    {.at = "room 1",
     .steps = {"sea 680 400 2"},
     .seen = {"OwnWallet/Text_gold 18900"},
     .sent = {"kvor_bullet_create angle=-45 x11"}},
    // The server hears which shot has hit which fish
    {.at = "room 1",
     .steps = {R"(server kvor_create_fish {"fishId": [9001], "kindId": [25], "aiId": [1],
                  "x": [64000], "y": [36000], "activedTime": ["$time"]})",
               "Fish=*jingyu", "1"},
     .sent = {"kvor_bullet_bomb fishId=9001 bulletId=1"}},
    {.at = "room 1", .steps = {"Button_auto", "1"}, .seen = {"Bullet", "!Button_auto"}},
    {.at = "room 1",
     .steps = {"Button_less"},
     .seen = {"OwnGun/Text_level 90", "Gun/Text_level 10"},
     .sent = {"fish_switch_cannon_level level=90"}},
    // What a neighbour changes is seen at his gun: its power costs him three times as much
    {.at = "room 1",
     .steps = {R"(server kvor_player_info {"players": [{"seat": 1, "gold": 5000}]})",
               R"(server fish_switch_cannon_level {"seat": 1, "level": 70})",
               R"(server fish_switch_cannon_power {"seat": 1, "power": 3})",
               R"(server fish_switch_cannon_type {"seat": 1, "cannonType": "@KELPORA_GROW_GUN2"})",
               R"(server fish_switch_wing {"seat": 1, "wingId": "@WING_AYLX_ID"})",
               R"(server kvor_bullet_create {"seat": 1, "bulletId": 9, "angle": -60})"},
     .seen = {"OwnGun/Text_level 100", "Gun/Text_level 70", "Gun *hanbingshouwei",
              "Gun *anyuliuxingcb", "Wallet/Text_gold 4790"}},
    // Wings cost a part more, by their level
    {.at = "room 1",
     .given = R"({"has": {"WING_LV_ID": 3}})",
     .steps = {R"(server fish_switch_wing {"seat": "$seat", "wingId": "@WING_AYLX_ID",
                  "wingUseLv": 3, "maxWingLv": 3})",
               "Button_change2", "Panel_item=20%"},
     .sent = {"fish_switch_wing_lv wingUseLv=2"}},
    // The next level: paid with stones, and it brings coins; diamonds stand in for the missing ones
    {.at = "room 1",
     .given = R"({"has": {"KVOR_OCEAN_STAR_ID": 32}})",
     .steps = {"Button_more", "Button_unlock", "1"},
     .seen = {"OwnGun/Text_level 150", "OwnWallet/Text_gold 25000", "Panel_bar/Text_count 2/40"},
     .sent = {"fish_cannon_upgrade"}},
    {.at = "room 1",
     .given = R"({"has": {"KVOR_OCEAN_STAR_ID": 12}})",
     .steps = {"Button_more", "Button_unlock"},
     .seen = {"Text_desc 解锁至150倍炮需要消耗30个强化石，\n是否消耗18个钻石来补足强化石？"},
     .sent = {"!fish_cannon_upgrade"}},
    // Some levels bring a gift
    {.at = "room 1",
     .given = R"({"has": {"KELPORA_GROW_GUNMAX": 150, "KVOR_OCEAN_STAR_ID": 45}})",
     .steps = {"Button_more", "Button_unlock", "4", "6"},
     .seen = {"icon_violentSkill/Text_count 15", "icon_summonSkill/Text_count 15"}},
    // Who has no coins for a shot is helped, as long as there is help
    {.at = "room 1",
     .given = R"({"has": {"GOLD": 50, "RELIEF_CNT": 2}})",
     .steps = {"sea 640 400"},
     .seen = {"Text_gold 金币X4000", "Text_left 免费领取2/3"},
     .sent = {"!kvor_bullet_create"}},
    {.at = "room 1",
     .given = R"({"has": {"GOLD": 50, "RELIEF_CNT": 2}})",
     .steps = {"sea 640 400", "Button_relief", "1"},
     .seen = {"OwnWallet/Text_gold 4050", "!Button_relief"},
     .sent = {"get_relief_fund gameId=100"}},
    {.at = "room 1",
     .given = R"({"has": {"GOLD": 50, "RELIEF_CNT": 2}})",
     .steps = {"sea 640 400", "Button_less", "Button_less", "Button_less", "Button_less",
               "Button_less", "0.5"},
     .seen = {"!Button_relief"}},
    {.at = "room 1",
     .given = R"({"has": {"GOLD": 50, "RELIEF_CNT": 0}})",
     .steps = {"sea 640 400"},
     .opened = "lackofgold"},
    // Shots that the tide has taken are paid back to whose they were
    {.at = "room 1",
     .steps = {R"(server kvor_bullet_recall {"seat": [1, 0], "fishGold": [700, 300]})"},
     .seen = {"Text_text 成功回收了300金币"}},
    {.at = "room 1",
     .steps = {"Panel_own", "Wallet/iv_frame"},
     .seen = {"Panel_card/Text_id ID : 900000"}},
    {.at = "room 1",
     .steps = {R"(server other_leave_game {"playerId": 900000, "seat": 1})"},
     .seen = {"Text_wait#3 等待玩家加入"}},
    // A newcomer's gun fires by itself for a while, once he has claimed that
    {.at = "room 1",
     .steps =
         {R"(server fish_new_player_auto_cannon_info {"statusId": 1, "receiveTime": 1600000000})",
          "WingPanel/Button_auto"},
     .sent = {"fish_new_player_auto_cannon"}},

    // --- Around them ---
    {.at = "room 1",
     .steps = {R"(server fish_player_upgrade_award {"seat": "$seat", "playerLevel": 8,
                  "awardGrowId": ["@DIAMOND"], "awardGrowCnt": [20]})",
               "1"},
     .seen = {"levelup/level 8"},
     .played = {"levelUp", "UpgradeEffect.mp3"}},
    {.at = "room 1",
     .given = R"({"has": {"KVOR_LOTTER_FISH": 4, "KVOR_LOTTER_CREDITS": 61000}})",
     .seen = {"Image_charge/Text_count 4/5", "Text_jackpot 6.10万"}},
    // Five gold fish and their tenths pay for the third draw, and are used up
    {.at = "room 1",
     .given = R"({"has": {"KVOR_LOTTER_FISH": 5, "KVOR_LOTTER_CREDITS": 61000}})",
     .steps = {"Image_charge", "Button_begin", "Button_0", "Button_draw", "Button_confirm",
               "Image_egg#2", "6", "Button_charge"},
     .seen = {"Image_charge/Text_count 0/5", "Text_jackpot 0"},
     .sent = {"fish_lotter lotterType=2"}},
    {.at = "room 1",
     .steps = {"Button_menu", "Button_back", "Button_exit", "1"},
     .seen = {"!OwnGun", "lb_money 20000"}},

    // --- Tasks ---
    // Everybody is after the same fish; the worth of what he has of them tells who is ahead
    {.at = "room 1",
     .steps = {R"(server kvor_create_time_task {"fishKindId": [5, 1], "targetFishCnt": [3, 5],
                  "finishedFishCnt": [1, 2], "totalTime": 90, "elapsedTime": 20})",
               "2", "catch 1", "catch 5 1", "1"},
     .seen = {"Panel_target#2/Text_progress 3/5", "Panel_target/Text_progress 1/3",
              "Text_rank@OwnGun 第1名", "Text_rank@Gun 第2名"},
     .played = {"bountyBegins"}},
    {.at = "room 1",
     .steps = {R"(server kvor_create_time_task {"fishKindId": [5, 1], "targetFishCnt": [3, 5],
                  "finishedFishCnt": [1, 2], "totalTime": 90, "elapsedTime": 20})",
               "2",
               R"(server kvor_time_task_complete {"seat": "$seat", "awardGrowId": ["@DIAMOND"],
                  "awardGrowCnt": [5]})",
               "8"},
     .seen = {"OwnWallet/Text_diamond 193", "!Panel_board"},
     .played = {"bountyWon"}},
    {.at = "room 1",
     .steps = {R"(server kvor_create_daily_task {"seat": "$seat", "taskOrder": 2, "taskType": 2,
                  "taskKey": 5, "taskTarget": 4, "curTaskProgress": 1, "awardGrowId": ["@DIAMOND"],
                  "awardGrowCnt": [7]})",
               "catch 1", "catch 5", "1"},
     .seen = {"Text_task 捕获4条刺豚", "Text_award 奖励：钻石x7", "DayTaskView/Text_progress 2/4"}},

    // --- Races ---
    // A fish of the race makes the gun fire faster, by thirty hundredths
    {.at = "room 5",
     .given = R"({"has": {"KELPORA_GROW_GUNMAX": 5000, "GOLD": 900000,
                  "KVOR_MATCH_BULLET_ID": 500, "GoldRace_FiringRate": 1700000300}})",
     .steps = {"Button_close", "sea 640 400 2"},
     .seen = {"tanLanBase2"},
     .sent = {"kvor_bullet_create … x13"}},
    {.at = "room 5",
     .given = R"({"has": {"KELPORA_GROW_GUNMAX": 5000, "GOLD": 900000,
                  "KVOR_MATCH_BULLET_ID": 500}})",
     .steps = {"Button_close", "catch 5", "2"},
     .seen = {"taskBase/Text_count 2/3", "Text_myScore 积分 4", "Text_myCount 子弹 500"}},
    // Once more costs diamonds
    {.at = "room 5",
     .given = R"({"has": {"KELPORA_GROW_GUNMAX": 5000, "DIAMOND": 90}})",
     .steps = {"Button_close", R"(server fish_match_score_award {"seat": "$seat"})",
               "Button_again"},
     .seen = {"!popupGoldCoinRaceResult", "OwnWallet/Text_diamond 70"},
     .sent = {"fish_match_restart"}},
};

INSTANTIATE_TEST_SUITE_P(Rooms, SeenTable, testing::ValuesIn(kRows), nameOfRow);

}  // namespace
