// What a day gives to everybody: the sign-in, the timed gift, and relief for players who are broke.
// The relief centre is another thing, with a store of its own.
#pragma once

#include <optional>
#include <string>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class PlayerStore;

class WelfareData : public Object {
 public:
  explicit WelfareData(PlayerStore& player);  // whose gold decides who is broke

  Signal<> changed;

  void setRelief(const Value& reply);  // {reliefCnt, addGold}; the gold is the player's already
  void setFixed(const Value& reply);
  void setdaySign(const Value& reply);
  const Value& getRelief() const { return relief_; }
  const Value& getFixed() const { return fixed_; }
  const Value& getdaySign() const { return daysign_; }

  // The award of the next sign-in: how much, and whether today or tomorrow.
  struct NextDay {
    std::string count, hint;
  };
  std::optional<NextDay> getNextDay() const;

  // Something can be had.
  bool checkFixed() const;
  bool checkSign() const;
  static bool checkBroke();

  bool isFirst = true;  // after a login the first popups are still to come

  void resetData();

 private:
  void announce();
  void redPoint() const;

  Value relief_, fixed_, daysign_;
};
