// The rooms of the fishing game: who may enter them, and the data of special rooms that is needed
// outside of them. If the server sends no limit, the one in kelpora/res/kelporaconfig/zones.json is
// used.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

// A race, in which players compete for gold or points: its room, its match and its tasks, which
// require certain fish.
struct FishRace {
  Value roomInfo, matchInfo, taskInfo;

  bool countCatchForTasks(int fishKind);     // after a catch; false if no task counts it
  bool isNeededForTask(int fishKind) const;  // an open task requires it
};

class FishRooms : public Object {
 public:
  FishRooms();
  Signal<> changed;

  void setClassicRoomData(const Value& reply);
  const Value& getClassicRoomData() const { return classicRooms_; }

  // --- Limits; empty if there is none. "Power" is the cannon level. ---
  using Limit = std::optional<int64_t>;
  Limit getClassicRoomMinPower(int zoneId) const {
    return limit(zoneId, "minCannonLv", "levelLimit");
  }
  Limit getClassicRoomMaxPower(int zoneId) const { return limit(zoneId, "maxCannonLv"); }
  Limit getClassicRoomMinVip(int zoneId) const { return limit(zoneId, "minVip", "vipLimit"); }
  Limit getClassicRoomMinGold(int zoneId) const { return limit(zoneId, "minGold", "autoBuy"); }
  Limit getClassicRoomVipMinPower(int zoneId) const { return limit(zoneId, "vipMinCannonLv"); }

  // --- Whether the player may enter ---
  struct EntryCheck {
    bool canEnter = false;
    // If not, the reason: the first one that is set.
    bool isTimeUsedUp = false, needsVip = false;
    int64_t neededCannonLevel = 0, neededGold = 0;  // the cannon level or the gold that he needs
  };
  EntryCheck checkCanGoToZhiDingRoom(int zoneId) const;
  bool isUnlocked(int zoneId) const { return checkLevels(zoneId).canEnter; }
  // Rooms where players win coupons. VIP players need a lower cannon level there, and everybody has
  // a limited time a day.
  bool isCouponRoom(int zoneId) const { return zoneRow(zoneId)["couponLevels"].toBool(); }
  // The player's level is too high for the room. The client sends him to a higher one, although the
  // server would let him in.
  bool isLevelTooHigh(int zoneId) const;
  std::string getZoneName(int zoneId) const { return zoneRow(zoneId)["name"].toText(); }
  int checkQuickEnterGameThing() const;  // the best room for the player, or 0

  FishRace scoreRace, goldRace;

  // --- The dragon's treasure ---
  void setDragonTreasureInfo(const Value& record);
  void refreshDragonTreasureInfo(const Value& update);  // replaces the fields that the update has
  void changeDragonTreasureInfo(Value changedFields);   // an exchange, or a new state of the expert
  const Value& getDragonTreasureInfo() const { return treasure_; }
  static int64_t getDragonConchTimes();  // how many warheads can still be bought with conches today
  int64_t getDragonLastExcTimes() const;  // the same, plus those that stones add

  void resetData() {
    scoreRace = goldRace = {};
    classicRooms_ = conchRooms_ = specialRooms_ = Value::list();
    treasure_ = {};
  }

 private:
  Limit limit(int zoneId, std::string_view field, std::string_view fallbackColumn = "") const;
  std::vector<const Value*> recordsOf(int zoneId) const;
  EntryCheck checkLevels(int zoneId) const;
  const Value& zoneRow(int zoneId) const;  // of zones.json
  void applyItemCounts(const Value& record);

  const Value zones_;
  Value classicRooms_ = Value::list(), conchRooms_ = Value::list(), specialRooms_ = Value::list(),
        treasure_;
};
