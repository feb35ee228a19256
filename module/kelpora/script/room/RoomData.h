// The data of the room that the player is in: who sits where, what the room allows, and what is in
// progress.
//
// It is created before the Room, which is only the view. It stays when a reconnection replaces the
// view, and ends when the player has left the room.
#pragma once

#include <array>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/Value.h"
#include "module/game/data/GameData.h"
#include "module/kelpora/script/room/FieldView.h"
#include "module/kelpora/script/room/SeatRecord.h"

class Bounty;
class KelporaGiftBtnDatas;
class SkillEnergy;

struct RoomData : GameData {
  RoomData();

  int zoneId = 0;

  // --- Seats. A seat without a player has a record too, but these functions don't return it ---
  std::array<SeatRecord, 4> seats;
  SeatRecord* getPlayerInfo(int seatNumber);  // null if nobody sits there or there is no such seat
  SeatRecord* getPlayerInfoByUserId(int64_t playerId);
  SeatRecord* getPlayerSelf() { return getPlayerInfo(ownSeatNumber); }
  // Gives a seat to a player and returns its record, or null if there is no such seat. If the
  // player sits there already, the record stays as it is.
  SeatRecord* giveSeatToPlayer(int seatNumber, int64_t playerId);
  void removePlayerInfo(int seatNumber);
  FieldView fieldViewFor(float visibleHeight) const {
    return FieldView(ownSeatNumber, visibleHeight);
  }

  // --- What the room allows ---
  int minCannonLevel = 1, maxCannonLevel = 1;
  int highestUsableCannonLevel();  // of the player's own cannon, in this room
  bool hasReceivedState = false;   // true once the server has sent the state of the room
  int unansweredRequestCount = 0;  // in a row, for the room's state or the player's seat
  bool hasGuideStarted = false;    // true once the zone's guide has started during this visit
  struct {                         // the free auto-fire of a new player, see WingPanel
    int status = 0;
    int64_t claimableAt = 0;  // s
  } freeAutoFire;
  struct WorldBossHunt {    // see WorldBoss
    bool isActive = false;  // the hunt is on, and this zone takes part
    int64_t endsAt = 0;     // server time in ms; 0 if unknown
  } worldBossHunt;

  const std::shared_ptr<SkillEnergy> skillEnergy;
  const std::shared_ptr<Bounty> bounty;
  // Gift packs and events, with their end times.
  const std::shared_ptr<KelporaGiftBtnDatas> offerButtonData;

  std::map<int, Value> dailyTasks;  // by their order number

  // Windows that open by themselves, for example offers. Each waits until nothing covers the room
  // and no guide is running. After a reconnection another Room opens them.
  std::deque<std::function<void()>> waitingWindows;
  bool isWardrobeWaiting = false;  // it opens once, even if the player has won several skins

  // Messages about catches from the last second, of all seats. Some servers send them twice.
  struct RecentCatch {
    Value message;
    double receivedAt;  // of steadySeconds()
  };
  std::vector<RecentCatch> recentCatches;

  // The player's own torpedoes in flight. For each, this is the record of the request that reports
  // its landing. If the view is replaced during the flight, the new view sends these requests.
  std::deque<Value> torpedoLandingReports;
  std::map<int64_t, int64_t> boltTargets;  // the player's lightning bolts in flight, and their fish

  // The finger that fires the gun. Empty if it came down to use something else, such as a torpedo.
  // It is kept here so that the gun goes on firing after the view was replaced.
  std::optional<int> firingTouchId;
};
