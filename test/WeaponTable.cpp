// Special weapons, warheads, props and energy skills. ScenarioTest.h explains the columns.
#include "test/ScenarioTest.h"

namespace {

const Scenario kRows[] = {
    // The drill flies in the direction of its gun. What it has won is shown next to the gun
    {.at = "room 1",
     .steps = {R"(server fish_drill_info {"seat": "$seat", "drillId": 77, "residueTime": 9000})",
               "sea 680 400", "DrillFire/Button"},
     .sent = {"fish_drill_shoot drillId=77 angle=-45"}},
    {.at = "room 1",
     .steps = {R"(server fish_drill_info {"seat": 1, "drillId": 77, "residueTime": 9000})",
               R"(server fish_drill_shoot {"seat": 1, "drillId": 77, "angle": -60})",
               R"(server fish_drill_crash {"seat": 1, "drillMulti": 10,
                  "drillGold": 450})",
               "1"},
     .seen = {"amount 450", "!DrillFire"},
     .played = {"drillHead"}},
    {.at = "room 1",
     .steps = {"12", "catch 56", "2", "DrillFire/Button", "10.5"},
     .seen = {"title 钻头蟹"},
     .played = {"drillHit", "drillBlast"}},
    // This drill was in flight before the player came, and its time has just ended
    {.at = "room 1",
     .steps = {R"(server fish_drill_shoot_info {"seat": 1, "drillId": 77, "angle": -60,
                  "bombTime": 0})"},
     .played = {"drillBursts"}},
    // The sky gun hits the point that is touched. Its coins arrive when the hole has closed
    {.at = "room 1",
     .steps = {R"(server fish_starry_sky_sync {"seat": "$seat", "starrySkyId": 7,
                  "residueTime": 9000})",
               "sea 400 500", "7"},
     .seen = {"OwnWallet/Text_gold 26000"},
     .sent = {"fish_starry_sky_shoot starrySkyId=7 x=40000 y=50000"},
     .played = {"skyShell", "starHole"}},
    // A warhead hits the gold fish that is touched
    {.at = "room 1",
     .given = R"({"has": {"KELPORA_GROW_CALL": 1, "TORPEDO_GOLD_ID": 1}})",
     .steps = {"icon_summonSkill", "2.5", "Button_shell", "Button_shell_4", "1.5", "Fish=*longxia",
               "2.5"},
     .seen = {"!Fish=*longxia", "Button_shell"},
     .sent = {"fish_use_torpedo torpedoTypeId=1001012 …"},
     .played = {"torpedo", "jackpot"}},
    // Other items are used immediately, each with its own effect
    {.at = "room 1",
     .given = R"({"has": {"Nine_Thunder_Jade": 1, "Tonifying_God_stone": 1, "GOLDEN_CUDGEL_ID": 1,
                  "YunLong_Jade": 1}})",
     .steps = {"Button_shell", "Button_shell_7", "Button_shell", "Button_shell_9"},
     .sent = {"fish_use_torpedo torpedoTypeId=1003010 goldFishId=0",
              "fish_use_torpedo torpedoTypeId=1001013 goldFishId=0"},
     .played = {"nineThunders", "goldenCudgel", "!skyStone", "!cloudDragon"}},
    // A player who has only fragments can make a warhead of them
    {.at = "room 1",
     .steps = {"Button_shell", "Button_shell_2"},
     .seen = {"Text_owned 拥有碎片：40", "Text_needNum 需要碎片：20"},
     .opened = "popupDebrisSynthesis"},
    // The super weapon burns, fires its rockets, and shows its total win
    {.at = "room 1",
     .given = R"({"has": {"Super_Weapons_S": 1}})",
     .steps = {"5", "Button_shell", "Button_shell_c4", "sea 680 400", "9"},
     .seen = {"Button_less", "amount *00"},
     .sent = {"fish_super_weapons_use superWeaponsType=1003042 angle=-45"},
     .played = {"rocket", "rocketBlast", "superGains"}},
    // The hook pulls a gold fish near and stuns it
    {.at = "room 1",
     .given = R"({"has": {"KELPORA_GROW_CALL": 1, "KELPORA_GROW_SKILL_SHARPPIRATE": 1,
                  "KELPORA_GROW_GUNMAX": 300}})",
     .steps = {"icon_summonSkill", "2.5", "Button_energy", "Panel_slot", "Fish=*longxia", "2"},
     .seen = {"Fish=*longxia *yg_xy"},
     .sent = {"kvor_use_energy_skill energySkillType=100 …"}},
    // The lightning costs coins, and jumps to other fish
    {.at = "room 3",
     .given = R"({"has": {"KELPORA_GROW_GUNMAX": 1000, "GOLD": 500000, "KELPORA_GROW_CALL": 1}})",
     .steps = {"icon_summonSkill", "4", "Button_energy", "Panel_slot#2", "Fish=*longxia", "0.5"},
     .seen = {"OwnWallet/Text_gold 400000"},
     .sent = {"kvor_use_energy_skill energySkillType=101 …"},
     .played = {"lightningBall", "lightningFlash"}},
    // Of two golden eggs, the one that is pressed opens. Those of other players can't be pressed
    {.at = "room 1",
     .steps = {R"(server fish_egg_catch {"seat": "$seat", "eggId": 55, "residueTime": 9000})",
               R"(server fish_egg_catch {"seat": "$seat", "eggId": 56, "residueTime": 9000})",
               "GoldenEggs/Button"},
     .sent = {"fish_open_egg eggId=56"}},
    {.at = "room 1",
     .steps = {R"(server fish_call_ghost_ship {"seat": 1, "dragonBallGreen": 3, "shipmasterId": 1,
                  "animTime": 5000})"},
     .played = {"goldenGhostShip", "!ghostShip"}},

    // --- Props ---
    // During a lock, the gun fires by itself at the most valuable fish
    {.at = "room 1",
     .steps = {"5", "icon_lockSkill", "2"},
     .seen = {"Bullet", "name 锁定"},
     .sent = {"kvor_user_prop propType=1001001"},
     .played = {"LockEffect.mp3"}},
    // A gun with two barrels locks two of them
    {.at = "room 1",
     .steps = {R"(server fish_switch_cannon_type {"seat": "$seat",
                  "cannonType": "@KELPORA_GROW_YSZQ"})",
               R"(server kvor_create_fish {"fishId": [9001, 9002], "kindId": [25, 25],
                  "aiId": [1, 1], "x": [64000, 64000], "y": [36000, 20000],
                  "activedTime": ["$time", "$time"]})",
               "icon_lockSkill", "0.3"},
     .sent = {"kvor_user_prop propType=1001001",
              "kvor_special_bullet_fire_create lockFishId=[9001,9002] isLock=true x7"}},
    // With the fury prop, some guns fire at the point that is touched. The server's y starts at
    // the top
    {.at = "room 1",
     .given = R"({"has": {"KELPORA_GROW_FURY": 3}})",
     .steps = {R"(server fish_switch_cannon_type {"seat": "$seat",
                  "cannonType": "@KELPORA_GROW_FLFC"})",
               "icon_violentSkill", "sea 500 400"},
     .seen = {"name 狂暴"},
     .sent = {"kvor_user_prop propType=1001004", "kvor_special_bullet_fire_create x=500 y=320"}},
    {.at = "room 1",
     .steps = {"6", "icon_frozenSkill", "0.5"},
     .seen = {"Fish *bingdongxiaoguo"},
     .sent = {"kvor_user_prop propType=1001002"},
     .played = {"IceEffect.mp3"}},
    // A player who has no props left pays with diamonds, if he agrees and has enough
    {.at = "room 1",
     .given = R"({"has": {"KELPORA_GROW_ICE": 0}})",
     .steps = {"icon_frozenSkill", "Button_confirm"},
     .seen = {"OwnWallet/Text_diamond 186"},
     .sent = {"kvor_user_prop propType=1001002"}},
    // With this gun, props are cheaper
    {.at = "room 1",
     .given = R"({"has": {"KELPORA_GROW_ICE": 0, "KELPORA_CURRENT_GUN": 1003061}})",
     .steps = {"icon_frozenSkill", "Button_confirm"},
     .seen = {"OwnWallet/Text_diamond 187"}},
    {.at = "room 2",
     .given = R"({"has": {"DIAMOND": 49}})",
     .steps = {"czzh_0"},
     .sent = {"!kvor_user_prop"},
     .opened = "lackofdiamond"},
    // Some players can use a prop for free for a limited time
    {.at = "room 3",
     .given = R"({"has": {"KELPORA_GROW_GUNMAX": 1000, "GOLD": 500000, "KELPORA_GROW_LOCK": 0,
                  "DRAGON_LOCK_TIME_ID": 1700000900}})",
     .steps = {"icon_lockSkill"},
     .seen = {"OwnWallet/Text_diamond 188"},
     .sent = {"kvor_user_prop propType=1001001"}},
    // The button shows how many props the player has, or the price if he has none
    {.at = "room 1", .seen = {"icon_frozenSkill/Text_count", "!icon_frozenSkill/Text_price"}},
    {.at = "room 1",
     .given = R"({"has": {"KELPORA_GROW_ICE": 0, "KELPORA_GROW_CALL": 0}})",
     .seen = {"icon_frozenSkill/Text_price 2", "icon_summonSkill/Text_price 5"}},
    {.at = "room 1",
     .steps = {R"(server fish_call_ghost_ship {"seat": 1, "dragonBallGreen": 3, "shipmasterId": 1,
                  "animTime": 5000})"},
     .played = {"GhostShipAni.mp3"}},
};

INSTANTIATE_TEST_SUITE_P(Weapons, ScenarioTest, testing::ValuesIn(kRows), nameOfRow);

}  // namespace
