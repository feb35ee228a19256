// The rooms of the fishing game: who may enter them, and the data of special rooms that is needed
// outside of them. If the server sends no limit, the one in kelpora/res/kelporaconfig/zones.json is
// used.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

// A race: its room, its match and its tasks, which require certain fish.
struct FishRace {
  Value roomInfo, matchInfo, taskInfo;

  bool changeTaskHitFish(int fishKind);    // after a catch; false if no task counts it
  bool isTaskHitFish(int fishKind) const;  // an open task requires it
};

class FishRooms : public Object {
 public:
  FishRooms();
  Signal<> changed;

  void setClassicRoomData(const Value& reply);
  const Value& getClassicRoomData() const { return classicRooms_; }

  // --- Limits; empty if there is none ---
  using Limit = std::optional<int64_t>;
  Limit getClassicRoomMinPower(int zone) const { return limit(zone, "minCannonLv", "levelLimit"); }
  Limit getClassicRoomMaxPower(int zone) const { return limit(zone, "maxCannonLv"); }
  Limit getClassicRoomMinVip(int zone) const { return limit(zone, "minVip", "vipLimit"); }
  Limit getClassicRoomMinGold(int zone) const { return limit(zone, "minGold", "autoBuy"); }
  Limit getClassicRoomVipMinPower(int zone) const { return limit(zone, "vipMinCannonLv"); }

  // --- Whether the player may enter ---
  struct Entry {
    bool canEnter = false;
    // If not, the reason: the first one that is set.
    bool isTimeUsedUp = false, needsVip = false;
    int64_t neededCannonLevel = 0, neededGold = 0;  // the cannon level or the gold that he needs
  };
  Entry checkCanGoToZhiDingRoom(int zone) const;
  bool isUnlocked(int zone) const { return checkCannon(zone).canEnter; }
  // Rooms where players win coupons. VIP players need a lower cannon level there, and everybody has
  // a limited time a day.
  bool isCouponRoom(int zone) const { return row(zone)["couponLevels"].toBool(); }
  // The player's level is too high for the room. The client sends him to a higher one, although the
  // server would let him in.
  bool isOutgrown(int zone) const;
  std::string getZoneName(int zone) const { return row(zone)["name"].toText(); }
  int checkQuickEnterGameThing() const;  // the best room for the player, or 0

  FishRace scoreRace, goldRace;

  // --- The dragon's treasure ---
  void setDragonTreasureInfo(const Value& record);
  void refreshDragonTreasureInfo(const Value& update);  // replaces the fields that the update has
  void changeDragonTreasureInfo(Value change);          // an exchange, or a new state of the expert
  const Value& getDragonTreasureInfo() const { return treasure_; }
  static int64_t getDragonConchTimes();   // how many warheads conches can still buy today
  int64_t getDragonLastExcTimes() const;  // the same with those that stones add

  void resetData() {
    scoreRace = goldRace = {};
    classicRooms_ = conchRooms_ = specialRooms_ = Value::list();
    treasure_ = {};
  }

 private:
  Limit limit(int zone, std::string_view field, std::string_view fallbackColumn = "") const;
  std::vector<const Value*> recordsOf(int zone) const;
  Entry checkCannon(int zone) const;
  const Value& row(int zone) const;  // of zones.json
  void applyGrows(const Value& record);

  const Value zones_;
  Value classicRooms_ = Value::list(), conchRooms_ = Value::list(), specialRooms_ = Value::list(),
        treasure_;
};
