// The button of a prop. It shows how many the player has, or the price in diamonds. A ring shows
// how long the prop is active or cools down. The button is grey while the prop can't be used. A
// long press shows the description.
#pragma once

#include <string>

#include "engine/ui/Press.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

struct Prop {
  int id = 0;           // of the item
  std::string picture;  // below game/skill/
  int price = 0;        // diamonds, if the player has none of the prop
  int freeUntil = 0;    // the item whose count is the time when free use ends
  // True for the lock and the fury. They shoot, so they need coins, and can't be used together with
  // a special weapon.
  bool shoots = false;
  // The message for players without a VIP level who want to pay with diamonds.
  const char* lowVip = "";
  Vec2 help;  // the position of the description, from the middle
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
  bool isBlocked() const;

  void pass(double seconds);
  void letGo();
  void tap();
  void use();
  void showPaid();

  Room& room_;
  Press press_;
  double held_ = 0;              // s since the finger came down
  double left_ = 0, total_ = 1;  // s, for the ring
  double awaits_ = 0;            // s to wait for the server's reply
  bool paysAtOnce_ = false;      // with diamonds, without asking the player
};
