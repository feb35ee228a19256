// Constants of the fishing game. The ids of items are defined in grow-ids.tsv.
#pragma once

#include <cstdint>

#include "module/game/def/Grow.h"

namespace KelporaDef {

// Items that players can use or win in a room.
enum ItemID {
  Prop_Lock = Grow::KELPORA_GROW_LOCK,
  Prop_Frozen = Grow::KELPORA_GROW_ICE,
  Prop_Summon = Grow::KELPORA_GROW_CALL,
  Prop_Violent = Grow::KELPORA_GROW_FURY,
  Prop_Captain = Grow::KVOR_CALL_CAPTAIN_ID,
  Prop_Conch = Grow::KELPORA_GROW_CALL_CONCH,
  Prop_Dragon = Grow::KVOR_CALL_DRAGON_ID,
  Prop_Monkey = Grow::KVOR_CALL_MONKEY_ID,
  Prop_SeaMonster = Grow::KVOR_CALL_SEAMONSTER_ID,
  Prop_GodMaster = Grow::KVOR_CALL_GOD_MASTER_ID,
  Prop_NwMaster = Grow::KVOR_CALL_NW_MASTER_ID,
  Item_VQBi = Grow::GOLD,
  Item_Diamond = Grow::DIAMOND,
  Item_FishCoin = Grow::KELPORA_GROW_FISHCOIN,  // what a fish pays by default
  Dragon_green = Grow::DRAGON_BALL_GREEN_ID,
  Torpedo_Torpedo = Grow::TORPEDO_NEW_ID,
  Torpedo_Bronde = Grow::TORPEDO_BRONDE_ID,
};

// The ids of skills in messages. Torpedoes and super weapons use the ids of their items.
enum ESkillTypeID {
  ESkill_ID_None = 0,
  ESkill_ID_Penetrate_1 = 1,  // a shot passes through this many fish
  ESkill_ID_Penetrate_2 = 2,
  ESkill_ID_Penetrate_3 = 3,
  ESkill_ID_RaiseLockPropLifeTime = 16,
  ESkill_ID_RaiseIcePropLifeTime = 17,
  ESkill_ID_PropLock = 18,
  ESkill_ID_PropIce = 19,
  ESkill_ID_PropSummon = 20,
  ESkill_ID_Hook = 100,
  ESkill_ID_ChainLighting = 101,
  ESkill_ID_NuclearScore = Grow::ESkill_ID_NuclearScore,
  ESkill_ID_Bronde = Grow::TORPEDO_BRONDE_ID,
  ESkill_ID_Silver = Grow::TORPEDO_SILVER_ID,
  ESkill_ID_Gold = Grow::TORPEDO_GOLD_ID,
  ESkill_ID_Torpedo = Grow::TORPEDO_NEW_ID,
  ESkill_ID_Poseidon = Grow::TORPEDO_POSEIDON_ID,
  ESkill_ID_GodKing = Grow::TORPEDO_SUPRE,
  ESkill_ID_SuperC = Grow::Super_Weapons_C,
  ESkill_ID_SuperB = Grow::Super_Weapons_B,
  ESkill_ID_SuperA = Grow::Super_Weapons_A,
  ESkill_ID_SuperS = Grow::Super_Weapons_S,
};

// The cannon levels that unlock the energy skills.
constexpr int SHARPPIRATELEVEL = 300, LINKAGELIGHTNING = 1000;

// Why the server refuses a prop.
enum PropFail { Forbid = 1, Lack = 2, CDTime = 3, LackGold = 4, SummonLimit = 6 };

enum EDailyTaskType {
  EDTT_CatchAnyFish = 1,
  EDTT_CatchOneKindFish,
  EDTT_CatchOneTypeFish,
  EDTT_FinishGameTask,
  EDTT_GetFishCoin,
  EDTT_GoldFishLottery,
  EDTT_UpgradeCannon,
  EDTT_UseProp,
};

// The steps of the guides in a room.
enum GuideStep {
  First_Enter = 1,
  First_Unlock,
  First_Charges,
  First_Draw,
  First_Confirm,
  First_Play,
  First_SeaMonsterCave,
  FirstChou_SeaMonsterCave,
  FirstChange_SeaMonsterCave,
  SecondChange_SeaMonsterCave,
  ThirdChange_SeaMonsterCave,
  FirstGet_SeaMonsterCave,
  End_SeaMonsterCave,
  First_Reward = 101,
  Captain_EnterStep = 201,
  Captain_SetSailStep,
  Captain_RankingClickStep,
  Captain_RankingStep,
  Lightning_EnterStep = 301,
  Lightning_ExchangeStep,
  Lightning_RankingClickStep,
  Lightning_RankingStep,
  NvWa_EnterStep = 401,
  NvWa_PlayStep1,
  NvWa_PlayStep7 = 408,
};

// The titles. NOW is the item whose count is the equipped title.
namespace TitleType {
constexpr int NONE = 0, YHLH = 60001, LXSW = 60002, HLDR = 60003, YHFH = 60004, LZDR = 60005;
constexpr int NOW = Grow::KVOR_TITLE_TYPE;
}  // namespace TitleType

// Older rules divide the classic zones into four levels of islands.
enum IslandLevel { Junior = 1, Middle, High, Master };

constexpr int CannonUpgradeMaxLevel = 100000;
constexpr int SelfMaxExistNum = 25;        // limit for the player's own bullets in flight
constexpr double LotteryPercentage = 0.1;  // part of a gold fish's value for the lottery

// Prices in diamonds, if the player has none of the prop. Props of single zones are in
// zones.json.
namespace diamondCostNum {
constexpr int Lock = 2, Frozen = 2, Summon = 5, Violent = 5;
}  // namespace diamondCostNum

}  // namespace KelporaDef
