// The zones of the fishing game, kelporaconfig/zones.json. A zone is a kind of room: it has its own
// background, fish, prices and rules. Most columns have other names than the fields here: Zones.cpp
// lists them. For example, "water" sets popupColor.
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
  int highItemId = 0, lowItemId = 0;
  // The skeleton, and its animation for each grade.
  std::string figure, highAnimation, lowAnimation;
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
  // Of the dragon's treasure.
  bool isDragonHall() const { return id == OuterHall || id == InnerHall; }
  std::string name;
  std::string islandName, islandLevelName;  // for prompts and notices; "" for none
  int islandLevel = -1;                     // a KelporaDef::IslandLevel; -1 for none

  // --- What a player needs to enter. If the server sends other limits, those apply ---
  int levelLimit = 0;  // the lowest cannon level
  int autoBuy = 0;     // the gold that a player needs
  int vipLimit = 0;    // the lowest VIP level
  // Players who have reached both this cannon level and this player level can't enter.
  std::array<int, 2> outgrownLevels{};
  // The message for players whose cannon level is too low. # is replaced by the level that they
  // need.
  std::string lowCannonMessage = "#倍率解锁";  // the zone's name is added to this default

  // --- Its card in the view where the player chooses a zone ---
  std::string cardTitlePicture;
  int cardItemId = 0, bossFishId = 0;  // the id of an item, and of a FishKind

  std::string desc;
  struct Reward {  // an item, and the text below its picture
    int id = 0;
    std::string name;
  };
  std::vector<Reward> rewards;
  std::vector<int> introducedFishIds;  // the ids of the fish that its introduction shows

  // --- The room ---
  int backgroundNumber = 1;
  std::string music;
  std::vector<std::string> extraFishNames;     // the figures of fish that only some zones have
  std::vector<std::string> effectFigureNames;  // the figures of its effects
  bool hasWorldBoss = false;                   // whether the phoenix comes here
  std::string hudLayer, hudPanel;          // the extra layer and panel of this zone; "" for none
  std::vector<std::string> panelRequests;  // what the panel requests, again after midnight
  std::string popupKey;                    // the popup with the special features of the zone
  std::string popupColor;                  // the colour of that popup; "" for the default
  std::vector<OfferButton> giftButtons;    // buttons for gift packs of this zone

  // --- Props ---
  int summonPropId = 0, summonPrice = 0;  // diamonds
  std::string summonPicture, summonEffect;
  int freeLockItemId = 0, freeFuryItemId = 0;  // items whose count is the time when free use ends
  ZoneBuff buff, secondBuff;

  // --- Shooting ---
  bool shotsCostCoins = true;             // shots, lock and fury need enough coins
  bool limitsBullets = true;              // limits the player's own bullets in flight
  int raceBulletId = 0, raceScoreId = 0;  // in a race: the item that shots use up, and the score's
  std::array<int, 2> raceBonusIds{};  // in a race: items whose count is the time when a bonus ends
  int minRaceCannonLevel = 0;         // in a race: the lowest cannon level
  bool requestsScore = false;         // in a race: asks for the score when the last bullets hit
  bool hasFixedCannonLevel = false;   // the cannon level is always 1
  bool isCouponZone = false;          // cannon levels below that of the coupon offer aren't allowed
  bool allowsChainLightning = true;   // the player can use the lightning skill
  bool dropsCoins = true;             // coins fly from the caught fish to the winner

  // --- The next zone, offered to players who are too good for this one ---
  int nextZoneId = 0;                    // 0 for none
  bool offersZoneOpenedByLevel = false;  // when a new cannon level opens a zone
  bool offersNextZoneAtLevel100 = true;  // after the gift for cannon level 100

  // --- Beginners ---
  std::array<int, 2> guideStepRange{};  // the first and last guide step that can be shown here
  std::string guideSettingName;  // the player setting that stores the last step; 0 for none yet
  bool startsWithGuide = false;  // offers wait until the guide has started
  bool showsStartReward = true;
  // From player level 2 on, the guide for the first shot isn't shown.
  bool isFirstShotGuideOnlyForNewcomers = true;
  bool hasNewcomerExtras = false;  // gifts for new players, free auto-fire, coupons at the gun

  // --- Notices ---
  struct NoticeRule {  // which big wins in other rooms are announced here
    int zoneId = 0, rewardType = 0, multiFish = 0;
    int64_t minCoins = 0;  // the smallest win, in coins
  };
  std::vector<NoticeRule> noticeRules;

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

  int zoneIdOfTask(int type, int subtype) const;  // the zone that a sea task leads to; 0 for none

 private:
  std::vector<Zone> records_;
};
