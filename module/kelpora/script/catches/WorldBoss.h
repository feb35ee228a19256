// The phoenix that the whole game hunts for a while: how much life it has left, and what its hits,
// its fall and its end bring.
#pragma once

#include "module/kelpora/script/room/Room.h"

class Fish;

class WorldBoss : public Node {
 public:
  explicit WorldBoss(Room& room);

  bool isActive = false;  // the hunt is on, here

  void hunt(const Value& news);   // of its time
  void comes(const Value& news);  // it has come, or was here already
  void loses(const Value& news);  // life
  void hit(SeatRecord& seat, const Value& won);
  void falls(const Value& news);
  void flees();  // the hunt is over
  void burn();   // all of the screen

 private:
  void showLife(const Value& news);
  void hideLife();
  Fish* boss(const Value& news) const;
  void mark(int seat, int kind, int64_t coins);

  Room& room_;
  Node* life_ = nullptr;
  int64_t left_ = -1;  // percent
  int64_t ends_ = 0;   // server ms; 0: it has not told
};
