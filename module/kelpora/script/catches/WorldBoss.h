// The world boss: a phoenix that the players of all rooms hunt for a limited time. This shows its
// remaining life, and the prizes for hits and for its death.
#pragma once

#include "module/kelpora/script/room/Room.h"

class Fish;

class WorldBoss : public Node {
 public:
  explicit WorldBoss(Room& room);

  bool isActive = false;  // the hunt is on, and this zone takes part

  void updateEnd(const Value& message);      // updates the end of the hunt
  void onArrived(const Value& message);      // it has arrived, or was here before the player
  void onLifeChanged(const Value& message);  // its life has changed
  void hit(SeatRecord& seat, const Value& won);
  void onKilled(const Value& message);
  void flees();  // at the end of the hunt
  void burn();   // flames on the whole screen

 private:
  void showLife(const Value& message);
  void hideLife();
  Fish* boss(const Value& message) const;
  void mark(int seat, int kind, int64_t coins);

  Room& room_;
  Node* life_ = nullptr;
  int64_t left_ = -1;  // life in percent
  int64_t ends_ = 0;   // server time in ms; 0 if unknown
};
