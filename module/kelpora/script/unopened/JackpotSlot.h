// The slot of the lottery: a lever, a window that shows the pool, and lamps. Each result waits for
// its turn, rolls into the window, and is celebrated when it brings something.
//   auto& slot = hud.addChild(make<JackpotSlot>(room));
//   slot.add({.seat = 2, .grade = 101, .coins = 500'000});
// No message of today's servers leads here, only the panel in which developers try a room.
#pragma once

#include <deque>

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

struct JackpotResult {
  enum Grade { Nothing = 0, First = 2, Second = 100, Third = 101 };

  int seat = 0;
  int grade = Nothing;
  int64_t coins = 0;
  int share = 0;  // of the pool that a first prize is, in hundredths of a percent
  // And what it brings to others.
  struct Bonus {
    int seat;
    Value items;
  };
  std::vector<Bonus> bonuses;

  bool isWon() const { return grade == First || grade >= Second; }
  std::string shareText() const;  // "25.5%大奖池"
};

class JackpotSlot : public PartsNode {
 public:
  explicit JackpotSlot(Room& room);

  void setPool(int64_t coins);
  void add(JackpotResult result);
  void delayRoll(double seconds) { delay_ = seconds; }  // cards or coins are on their way to it
  void count(int64_t coins, bool own);                  // and have arrived
  void tellWhetherIn(bool takesPart);

 private:
  void next();
  void show(const JackpotResult& result);
  void rest();  // the pool stands in the window again

  Room& room_;
  std::deque<JackpotResult> waiting_;
  bool isBusy_ = false;
  double delay_ = 1;
};

// Of all prizes it is seen who won; coins and goods reach their winners as they are shown.
void celebrate(Room& room, const JackpotResult& won);
std::string withCommas(int64_t number);  // 1,234,567
