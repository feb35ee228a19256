// What is known of the player in a seat, and of his gun. Seats go by the server's numbers; where
// one stands on screen is for the Sight to say.
#pragma once

#include <unordered_map>

#include "module/game/data/game/PlayerInfo.h"
#include "module/public/script/utils/Purse.h"

struct SeatRecord : PlayerInfo {
  bool isSelf = false;
  bool entered = false;  // the room told of him, not only the list of seats
  int vip = 0, gameRank = 0;
  int useTitleType = 0, useHeadFrameType = 0;

  // His coins. Those of the own seat are the player's in the lobby.
  Purse& purse();
  const Purse& purse() const { return const_cast<SeatRecord*>(this)->purse(); }

  // --- Items, by their grow ids. Those of the own seat are the player's in the lobby ---
  int64_t item(int growId) const;
  void setItem(int growId, int64_t count);  // as the server counts it now
  // Won: it is his at once, and the player sees it counted when the show lets go. A timed item
  // lasts so many seconds longer. Coins are the purse's business.
  [[nodiscard]] Hold win(int growId, int64_t count);

  // --- The gun ---
  int skinId = 0;
  int cannonLevel = 1, unlockedMaxLevel = 1;
  int cannonPower = 1;
  int levelOf(int64_t told) const;  // of a catch: 0 from a server that does not say
  struct {
    int id = 0, level = 0, maxLevel = 0;
  } wing;
  int runningProp = 0;          // the lock or the fury
  double skillTime = 0;         // s that it lasts
  int64_t lastFireTime = 0;     // server ms
  int fireBonus = 0;            // percent, while a race gives one
  double fireInterval() const;  // s between two shots

  // What a shot costs while a prop runs, and whether the coins on show pay for it. An energy skill
  // is paid from all coins, those of a win in flight included.
  double shotMultiple(int prop = 0) const;  // of the cannon's level and power
  int64_t shotCost(int prop = 0) const;
  bool canShoot(int prop = 0) const { return purse().shown() >= shotCost(prop); }
  bool canPaySkill(int skillId) const;

  // --- The weapon that he has won or chosen, in place of his gun: see InHand ---
  struct Weapon {
    enum Kind { None, Drill, SkyGun, SuperWeapon } kind = None;
    int64_t id = 0;      // by which the server knows it; a super weapon has one once it is fired
    int item = 0;        // of a super weapon: which one
    double seconds = 0;  // until it lets go by itself
    bool fired = false;
    explicit operator bool() const { return kind != None; }
    bool is(const Weapon& other) const { return kind == other.kind && id == other.id; }
  } weapon;

 private:
  Purse purse_;
  std::unordered_map<int, int64_t> itemData_;
};
