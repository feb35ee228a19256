// What is known of the room: who sits where, what is allowed, what is going on. It lives from the
// way into the room until the server has let the player go, so it is there before the room is seen.
#pragma once

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Value.h"
#include "module/game/data/game/GameData.h"
#include "module/kelpora/script/room/SeatRecord.h"
#include "module/kelpora/script/room/Sight.h"

class Bounty;
class KelporaGiftBtnDatas;
class SkillEnergy;

struct RoomData : GameData {
  RoomData();

  int zone = 0;

  // --- Seats: a record keeps its place; nobody sits where there is no player ---
  std::array<SeatRecord, 4> seats;
  SeatRecord* getPlayerInfo(int seat);  // null: nobody, or no such seat
  SeatRecord* getPlayerInfoByUserId(int64_t userId);
  SeatRecord* getPlayerSelf() { return getPlayerInfo(selfSeat); }
  // Who sits there already goes on with his record. Null for a seat that there is not.
  SeatRecord* sit(int seat, int64_t userId);
  void removePlayerInfo(int seat);
  Sight sight(float height) const { return Sight(selfSeat, height); }

  // --- What the room allows ---
  int minCannonLevel = 1, maxCannonLevel = 1;
  int highestLevel();     // that the own cannon can have here
  bool started = false;   // its first state has arrived
  int timesAsked = 0;     // in a row, for a state or a seat that has not come
  bool isGuided = false;  // the zone's guide has begun in this visit
  struct {                // a newcomer's, as WingPanel counts it
    int status = 0;
    int64_t claimableAt = 0;  // s
  } freeAutoFire;

  const std::shared_ptr<SkillEnergy> energy;
  const std::shared_ptr<Bounty> bounty;
  const std::shared_ptr<KelporaGiftBtnDatas> offers;  // gift packs and events, with their ends

  std::map<int, Value> dailyTasks;  // by their order

  struct Told {
    Value message;
    double time;  // by the steady clock
  };
  std::vector<Told> catches;  // anybody's, of the last second

  // Own torpedoes that have not gone off yet, as the server is told that one has landed.
  std::deque<Value> torpedoes;
  std::map<int64_t, int64_t> bolts;  // of own lightning that flies, and the fish they fly to

  // The finger that pulls the trigger, and not for what was in hand as it came down. It stays where
  // it is when another view of the room takes the place of this one.
  std::optional<int> trigger;
};
