// A prop of the own player, ready to be used: how many he has, or how many diamonds one costs.
// While one runs, or cools down, the ring over its picture does; while it can't be used it is grey.
// A long press tells what it does.
#pragma once

#include <string>

#include "engine/ui/Press.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

struct Prop {
  int id = 0;           // of the item
  std::string picture;  // below game/skill/
  int price = 0;        // diamonds, where none is left
  int freeUntil = 0;    // the item that holds when free use ends
  // The lock and the fury: they shoot, so they take coins, and rest while another weapon is in
  // hand.
  bool shoots = false;
  const char* lowVip = "";  // what players without a VIP level read who want to pay it in diamonds
  Vec2 help;                // where its description stands, from the middle
};

class SkillButton : public PartsNode {
 public:
  SkillButton(Room& room, const Prop& prop);

  const Prop prop;
  void run(double left, double total);  // seconds
  void refresh();
  void refused();

 private:
  int64_t count() const;
  int price() const;
  bool isFree() const;
  bool rests() const;

  void pass(double seconds);
  void letGo();
  void tap();
  void use();
  void showPaid();

  Room& room_;
  Press press_;
  double held_ = 0;              // s that a finger has been on it
  double left_ = 0, total_ = 1;  // of the ring
  double asked_ = 0;             // s that the answer may still take
  bool paysAtOnce_ = false;      // nobody had to say yes
};
