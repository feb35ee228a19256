// The slot machine of the lottery: a lever, a window that shows the prize pool, and lamps. It shows
// the results one after the other, and the prize if there is one.
//   auto& slot = hud.addChild(make<JackpotSlot>(room));
//   slot.addResult({.seatNumber = 2, .grade = JackpotResult::Third, .coins = 500'000});
// The game doesn't open it yet, only the test panel for developers (FishTestLayer).
#pragma once

#include <deque>

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

struct JackpotResult {
  enum Grade { Nothing = 0, First = 2, Second = 100, Third = 101 };

  int seatNumber = 0;
  int grade = Nothing;
  int64_t coins = 0;
  // The part of the pool that a first prize pays, in hundredths of a percent.
  int poolShareBasisPoints = 0;
  // Items that other players get with it.
  struct Bonus {
    int seatNumber;
    Value items;
  };
  std::vector<Bonus> bonuses;

  bool isWon() const { return grade == First || grade >= Second; }
  std::string poolShareText() const;  // "25.5%大奖池"
};

class JackpotSlot : public PartsNode {
 public:
  explicit JackpotSlot(Room& room);

  void setPool(int64_t coins);
  void addResult(JackpotResult result);
  // While cards or coins fly to the slot.
  void delayNextPull(double seconds) { extraPullDelay_ = seconds; }
  void showCoinsPaidIn(int64_t coins, bool isOwn);
  void showParticipation(bool takesPart);

 private:
  void startNextPull();
  void showResult(const JackpotResult& result);
  void showPool();  // in place of the last result; the next one can begin

  Room& room_;
  std::deque<JackpotResult> pendingResults_;
  bool isBusy_ = false;
  double extraPullDelay_ = 1;
};

// Shows a prize and its winner. The winners get coins and items when these are displayed.
void showJackpotPrize(Room& room, const JackpotResult& result);
std::string withCommas(int64_t number);  // 1,234,567
