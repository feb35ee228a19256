// The rooms of the fishing game as the server opens them: who may enter which, and what the special
// ones keep while the player is elsewhere. Where the server sets no limit, that of
// kelpora/res/kelporaconfig/zones.json holds.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

// A race: its room, its match, and the fish that its tasks ask for.
struct FishRace {
  Value roomInfo, matchInfo, taskInfo;

  bool changeTaskHitFish(int kind);    // one was caught; false when no task counts it
  bool isTaskHitFish(int kind) const;  // a task is still waiting for it
};

class FishRooms : public Object {
 public:
  FishRooms();
  Signal<> changed;

  void setClassicRoomData(const Value& reply);
  const Value& getClassicRoomData() const { return classic_; }

  // --- Limits; nothing where there is none ---
  using Limit = std::optional<int64_t>;
  Limit getClassicRoomMinPower(int zone) const { return limit(zone, "minCannonLv", "levelLimit"); }
  Limit getClassicRoomMaxPower(int zone) const { return limit(zone, "maxCannonLv"); }
  Limit getClassicRoomMinVip(int zone) const { return limit(zone, "minVip", "vipLimit"); }
  Limit getClassicRoomMinGold(int zone) const { return limit(zone, "minGold", "autoBuy"); }
  Limit getClassicRoomVipMinPower(int zone) const { return limit(zone, "vipMinCannonLv"); }

  // --- The way in ---
  struct Entry {
    bool isGo = false;
    // Else why not: the first that is set.
    bool noTime = false, noVip = false;
    int64_t noPower = 0, noGold = 0;  // what it takes
  };
  Entry checkCanGoToZhiDingRoom(int zone) const;
  bool isUnlocked(int zone) const { return checkCannon(zone).isGo; }
  // Coupons are won there: members need less of a cannon, and all have so much time a day.
  bool isForMembers(int zone) const { return row(zone)["couponLevels"].toBool(); }
  // Whoever has grown so far is sent on, though the server would let him in.
  bool isOutgrown(int zone) const;
  std::string getZoneName(int zone) const { return row(zone)["name"].toText(); }
  int checkQuickEnterGameThing() const;  // the best room for the player; 0 for none

  FishRace scoreRace, goldRace;

  // --- The dragon's treasure ---
  void setDragonTreasureInfo(const Value& record);
  void refreshDragonTreasureInfo(const Value& update);  // what it tells replaces what was known
  void changeDragonTreasureInfo(Value change);          // an exchange, or the expert's state
  const Value& getDragonTreasureInfo() const { return treasure_; }
  static int64_t getDragonConchTimes();   // warheads that conches can still buy today
  int64_t getDragonLastExcTimes() const;  // with those that stones add

  void resetData() {
    scoreRace = goldRace = {};
    classic_ = conch_ = special_ = Value::list();
    treasure_ = {};
  }

 private:
  Limit limit(int zone, std::string_view field, std::string_view otherwise = "") const;
  std::vector<const Value*> recordsOf(int zone) const;
  Entry checkCannon(int zone) const;
  const Value& row(int zone) const;  // of our own table
  void applyGrows(const Value& record);

  const Value zones_;
  Value classic_ = Value::list(), conch_ = Value::list(), special_ = Value::list(), treasure_;
};
