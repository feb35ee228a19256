// The rooms that the game has, one zone each, kelporaconfig/zones.json. Whatever is different in a
// zone is a column here. Only the screens that lead to single rooms, and what belongs to one of
// them, name it. What the server tells of a zone's entrance counts before the limits here.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/core/Value.h"
#include "module/kelpora/script/data/KelporaGiftBtnDatas.h"

// A badge for a better chance that lasts a time: the items that hold when its grades end.
struct ZoneBuff {
  int high = 0, low = 0;
  std::string art, highArt, lowArt;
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
  std::string island, rankWord;  // as prompts and notices say it; "" for none
  int islandLevel = -1;          // of the KelporaDef; -1: none

  // --- Who may enter, as far as the server says nothing else ---
  int levelLimit = 0;  // the cannon's
  int autoBuy = 0;     // gold
  int vipLimit = 0;
  std::array<int, 2> outgrownAt{};  // a cannon and a player level; who has both is sent on
  // What players read whose cannon is too weak: # is the level that it takes.
  std::string lowCannon = "#倍率解锁";  // and the zone's name follows

  // --- Its entry in the selection: a title and what it gives ---
  std::string cardTitle;
  int cardItem = 0, cardBoss = 0;  // the boss is a kind of fish

  std::string desc;
  struct Reward {  // an item, and what is written under it
    int id = 0;
    std::string name;
  };
  std::vector<Reward> rewards;
  std::vector<int> sceneFish;  // kinds that are shown; a picture stands in for none

  // --- The room ---
  int background = 1;
  std::string music;
  std::vector<std::string> fish;        // beside the common ones
  std::vector<std::string> armatures;   // figures of its effects
  bool worldBoss = false;               // the phoenix comes here
  std::string hudLayer, hudPanel;       // "" for none
  std::vector<std::string> hudAsks;     // requests when it is built
  std::string window;                   // the popup of its play
  std::string water;                    // the colour of that window; "" for the usual one
  std::vector<GiftButton> giftButtons;  // its own packs

  // --- Props ---
  int summonProp = 0, summonPrice = 0;  // diamonds
  std::string summonArt, summonEffect;
  int freeLockUntil = 0, freeFuryUntil = 0;  // items that hold when free use ends
  ZoneBuff buff, secondBuff;

  // --- Shooting ---
  bool coinCheck = true;              // before a shot, a lock or a fury
  bool bulletCap = true;              // own bullets in flight are limited
  int raceBullet = 0, raceScore = 0;  // items that a shot uses up, and that count the score
  std::array<int, 2> raceBonus{};     // items of the timed bonuses
  int minRaceLevel = 0;               // of the cannon, in a race
  bool asksScore = false;             // as the last bullets of the race hit
  bool fixedLevel = false;            // always 1, without buttons
  bool couponLevels = false;          // none below that of the coupon offer
  bool chainLightning = true;
  bool coinDrop = true;  // coins fly from common catches

  // --- The next zone, offered to whoever outgrows this one ---
  int nextTier = 0;
  bool offersNewZone = false;  // at once, with a cannon level that opens one
  bool offerAt100 = true;      // after the gift of that level

  // --- Beginners ---
  std::array<int, 2> guideSteps{};  // first and last that may show here
  std::string guideSetting;         // begins while this one of the player's is 0
  bool limitedGiftWaits = false;    // for that guide
  bool startGift = true;
  bool firstFireMark = true;  // entering at player level 2 counts as the first shot
  bool newcomerExtras = false;

  // --- News ---
  struct Notice {  // of a big win elsewhere
    int zone = 0, rewardType = 0, multiFish = 0;
    int64_t least = 0;  // coins
  };
  std::vector<Notice> notices;

  struct SeaTask {  // leads here
    int type = 0;
    std::vector<int> subtypes;
  };
  std::vector<SeaTask> seaTasks;
};

class Zones {
 public:
  Zones();

  const std::vector<Zone>& records() const { return records_; }
  const Zone* find(int id) const;        // null when there is none
  const Zone& operator[](int id) const;  // an unknown one is like the first

  int ofTask(int type, int subtype) const;  // where a sea task leads; 0: nowhere

 private:
  std::vector<Zone> records_;
};
