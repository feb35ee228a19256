// The world boss: a phoenix that the players of all rooms hunt for a limited time. This shows its
// remaining life, and the prizes for hits and for its death.
#pragma once

#include "module/kelpora/script/room/Room.h"

class Fish;

class WorldBoss : public Node {
 public:
  explicit WorldBoss(Room& room);

  RoomData::WorldBossHunt& hunt;

  void updateHuntEndTime(const Value& message);
  void handleArrival(const Value& message);  // it has arrived, or was here before the player
  void handleLifeChange(const Value& message);
  void handleHit(SeatRecord& seat, const Value& message);
  void handleKill(const Value& message);
  void endHunt();     // the boss flees
  void showFlames();  // flames on the whole screen

 private:
  void showLife(const Value& message);
  void hideLife();
  Fish* findBoss(const Value& message) const;
  // `markType` is 1 to 3 for a hit, 4 for the kill.
  void showHitMark(int seatNumber, int markType, int64_t coins);

  Room& room_;
  Node* lifeBar_ = nullptr;
  int64_t lifePercent_ = -1;  // -1 if unknown
};
