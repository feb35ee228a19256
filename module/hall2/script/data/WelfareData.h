// What all players get each day: the sign-in, the timed gift, and relief for players without gold.
// The relief centre is something else: see ReliefAllData.h.
#pragma once

#include <optional>
#include <string>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class PlayerStore;

class WelfareData : public Object {
 public:
  explicit WelfareData(PlayerStore& player);  // its gold decides who gets relief

  Signal<> changed;

  void setRelief(const Value& reply);  // {reliefCnt, addGold}; the gold is already added
  void setFixed(const Value& reply);   // the timed gift
  void setdaySign(const Value& reply);
  const Value& getRelief() const { return relief_; }
  const Value& getFixed() const { return timedGift_; }
  const Value& getdaySign() const { return signIn_; }

  // The reward of the next sign-in: its amount, and whether it is for today or tomorrow.
  struct NextSignIn {
    std::string rewardAmount, hint;
  };
  std::optional<NextSignIn> getNextDay() const;

  // Whether something can be claimed.
  bool checkFixed() const;  // the timed gift
  bool checkSign() const;
  static bool checkBroke();  // the relief

  bool isFirst = true;  // true until the first popups after a login

  void resetData();

 private:
  void announceChange();
  void updateRedDots() const;

  Value relief_, timedGift_, signIn_;
};
