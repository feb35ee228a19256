// The data of the player in a seat: coins, items and gun.
//
// Seats have the server's numbers. FieldView says where a seat is on the screen.
//
// The player's own seat has no coins and items of its own: it reads and changes those of the lobby.
#pragma once

#include <unordered_map>

#include "module/game/data/PlayerInfo.h"
#include "module/public/script/utils/Purse.h"

struct SeatRecord : PlayerInfo {
  bool isSelf = false;
  bool hasFullRecord = false;  // true once the server has sent the whole record, not only the name
  int vipLevel = 0, playerLevel = 0;
  int useTitleType = 0, useHeadFrameType = 0;  // the equipped title and avatar frame

  Purse& purse();
  const Purse& purse() const { return const_cast<SeatRecord*>(this)->purse(); }

  // --- Items, by their grow ids ---
  int64_t itemCount(int growId) const;
  void setItemCount(int growId, int64_t count);  // the total that the server reports
  // Adds a won item. The new count isn't shown before the returned win is released, at the end of
  // the animation that reveals the item. A timed item is prolonged by "count" seconds. For coins
  // use the purse: this ignores them.
  [[nodiscard]] HeldBackWin addWonItem(int growId, int64_t count);

  // --- The gun ---
  int skinId = 0;
  int cannonLevel = 1, unlockedCannonLevel = 1;
  int cannonPower = 1;
  // The level that a message reports, or the current one if 0.
  int reportedOrCurrentLevel(int64_t reportedLevel) const;
  struct {  // the wings that the gun wears
    int id = 0, level = 0, maxLevel = 0;
  } wing;
  int runningPropId = 0;         // the lock or the fury prop, by its item id
  double propSecondsLeft = 0;    // s that the prop still runs
  int64_t lastShotAt = 0;        // server time in ms
  int fireRateBonusPercent = 0;  // by which a race makes the gun faster
  double fireInterval() const;   // s between two shots

  // What a shot costs while this prop runs.
  double shotCostFactor(int propId = 0) const;  // as a multiple of the cannon's level and power
  int64_t shotCost(int propId = 0) const;
  // Shots are paid from the coins that are shown. Energy skills are paid from all coins, including
  // a win that an animation hasn't revealed yet.
  bool canPayShot(int propId = 0) const { return purse().shownAmount() >= shotCost(propId); }
  bool canPaySkill(int skillId) const;

  // --- The special weapon that replaces the gun, see HeldWeapons ---
  struct Weapon {
    enum Kind { None, Drill, SkyGun, SuperWeapon } kind = None;
    int64_t id = 0;          // the server's; a super weapon gets it when it is fired
    int itemId = 0;          // the item of a super weapon, which says its kind
    double secondsLeft = 0;  // until it ends by itself
    bool isFired = false;
    explicit operator bool() const { return kind != None; }
    bool isSame(const Weapon& other) const { return kind == other.kind && id == other.id; }
  } specialWeapon;

 private:
  Purse purse_;
  std::unordered_map<int, int64_t> itemCounts_;
};
