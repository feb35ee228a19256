// The button of a prop. It shows how many the player has, or the price in diamonds. A ring shows
// how long the prop is active or cools down. The button is grey while the prop can't be used. A
// long press shows the description.
#pragma once

#include <string>

#include "engine/ui/Press.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

struct Prop {
  int id = 0;               // of the item
  std::string picture;      // below game/skill/
  int price = 0;            // diamonds, if the player has none of the prop
  int freeUntilItemId = 0;  // its count is the time when free use ends
  // True for the lock and the fury. They shoot, so they need coins, and can't be used together with
  // a special weapon.
  bool isGunProp = false;
  // The message for players without a VIP level who want to pay with diamonds.
  const char* vipNeededTip = "";
  Vec2 helpOffset;  // moves the description from its place in the layout
};

class SkillButton : public PartsNode {
 public:
  SkillButton(Room& room, const Prop& prop);

  const Prop prop;
  void startCountdown(double secondsLeft, double totalSeconds);
  void refresh();
  void handleRefusal();

 private:
  int64_t ownedCount() const;
  int currentPrice() const;
  bool isFree() const;
  bool isBlocked() const;

  void advance(double seconds);
  void resetPress();
  void tap();
  void useProp();
  void showPayment();

  Room& room_;
  Press press_;
  double pressedSeconds_ = 0;
  double secondsLeft_ = 0, totalSeconds_ = 1;  // for the ring
  double replySecondsLeft_ = 0;                // counts down while the server's reply is missing
  bool paysWithoutAsking_ = false;             // with diamonds, without asking the player
};
