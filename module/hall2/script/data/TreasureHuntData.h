// The warhead treasure hunt: awards for the points that a kind of torpedo has made, and the ancient
// seals that are explored.
#pragma once

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class TreasureHuntData : public Object {
 public:
  Signal<> changed;

  void setTreasureHuntCampRankMsg(const Value& reply);
  void changeTreasureHuntCampRankMsg(Value reply);  // awards were taken
  const Value& rank() const { return rank_; }
  bool checkTreasureHuntCampRankRedPoint() const;  // one can be taken

  void setTreasureAncientSealMsg(const Value& reply);
  void changeTreasureAncientSealMsg(Value reply);  // a seal was explored, or its prize taken
  const Value& seals() const { return seals_; }
  bool checkTreasureAncientSealRedPoint() const;  // an exploration waits

  void resetData() { rank_ = seals_ = {}; }

 private:
  void announce();

  Value rank_, seals_;
};
