// The zones of the fishing game, kelporaconfig/zones.json. A zone is a kind of room: it has its own
// background, fish, prices and rules.
//
// If a zone differs from the others, add a column here instead of checking for its id. Only code
// that belongs to a single zone should use Zone::Id.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/Value.h"
#include "module/kelpora/script/data/KelporaGiftBtnDatas.h"

// A timed bonus that improves the player's chances, shown as a badge over the props. It has two
// grades. For each there is an item whose count is the time when the grade ends.
struct ZoneBuff {
  int high = 0, low = 0;
  std::string art, highArt, lowArt;  // the skeleton, and its animation for each grade
};

struct Zone {
  enum Id {
    Beginners = 1,
    Pirates,
    Dragon,
    Monkey,
    GoldRace,
    OuterHall,  // of the dragon's treasure
    Coupons,
    Demon,
    ScoreRace,
    InnerHall,
    Gods,
    Nvwa
  };
  int id = 0;
  bool isHall() const { return id == OuterHall || id == InnerHall; }  // of the dragon's treasure
  std::string name;
  std::string island, rankWord;  // names for the zone in prompts and notices; "" for none
  int islandLevel = -1;          // a KelporaDef::IslandLevel; -1 for none

  // --- What a player needs to enter. If the server sends other limits, those apply ---
  int levelLimit = 0;  // cannon level
  int autoBuy = 0;     // gold
  int vipLimit = 0;
  std::array<int, 2> outgrownAt{};  // players with this cannon and player level can't enter
  // The message for players whose cannon level is too low. # is replaced by the level that they
  // need.
  std::string lowCannon = "#倍率解锁";  // the zone's name is added to this default

  // --- Its card in the view where the player chooses a zone ---
  std::string cardTitle;
  int cardItem = 0, cardBoss = 0;  // the id of an item, and of a FishKind

  std::string desc;
  struct Reward {  // an item, and the text below its picture
    int id = 0;
    std::string name;
  };
  std::vector<Reward> rewards;
  std::vector<int> sceneFish;  // the ids of the fish that its introduction shows

  // --- The room ---
  int background = 1;
  std::string music;
  std::vector<std::string> fish;        // the figures of fish that only some zones have
  std::vector<std::string> armatures;   // the figures of its effects
  bool worldBoss = false;               // whether the phoenix comes here
  std::string hudLayer, hudPanel;       // "" for none
  std::vector<std::string> hudAsks;     // requests that the panel sends when it is created
  std::string window;                   // the popup with the special features of the zone
  std::string water;                    // the colour of that popup; "" for the default
  std::vector<GiftButton> giftButtons;  // buttons for gift packs of this zone

  // --- Props ---
  int summonProp = 0, summonPrice = 0;  // diamonds
  std::string summonArt, summonEffect;
  int freeLockUntil = 0, freeFuryUntil = 0;  // items whose count is the time when free use ends
  ZoneBuff buff, secondBuff;

  // --- Shooting ---
  bool coinCheck = true;              // shots, lock and fury need enough coins
  bool bulletCap = true;              // limits the player's own bullets in flight
  int raceBullet = 0, raceScore = 0;  // in a race: the item that shots use up, and the score's
  std::array<int, 2> raceBonus{};     // in a race: items whose count is the time when a bonus ends
  int minRaceLevel = 0;               // in a race: the lowest cannon level
  bool asksScore = false;             // in a race: asks for the score when the last bullets hit
  bool fixedLevel = false;            // the cannon level is always 1
  bool couponLevels = false;          // cannon levels below that of the coupon offer aren't allowed
  bool chainLightning = true;         // the player can use the lightning skill
  bool coinDrop = true;               // coins fly from the caught fish to the winner

  // --- The next zone, offered to players who are too good for this one ---
  int nextTier = 0;            // 0 for none
  bool offersNewZone = false;  // when a new cannon level opens a zone
  bool offerAt100 = true;      // after the gift for cannon level 100

  // --- Beginners ---
  std::array<int, 2> guideSteps{};  // the first and last guide step that can be shown here
  std::string guideSetting;         // the player setting that stores the last step; 0 for none yet
  bool limitedGiftWaits = false;    // offers wait until the guide has started
  bool startGift = true;
  bool firstFireMark = true;  // from player level 2 on, the hint for the first shot isn't shown
  bool newcomerExtras = false;

  // --- Notices ---
  struct Notice {  // which big wins in other rooms are announced here
    int zone = 0, rewardType = 0, multiFish = 0;
    int64_t least = 0;  // the smallest win, in coins
  };
  std::vector<Notice> notices;

  struct SeaTask {  // a task whose button leads to this zone
    int type = 0;
    std::vector<int> subtypes;
  };
  std::vector<SeaTask> seaTasks;
};

class Zones {
 public:
  Zones();

  const std::vector<Zone>& records() const { return records_; }
  const Zone* find(int id) const;        // null if there is none
  const Zone& operator[](int id) const;  // the first zone if there is none

  int ofTask(int type, int subtype) const;  // the zone that a sea task leads to; 0 for none

 private:
  std::vector<Zone> records_;
};
