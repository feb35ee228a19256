// The warhead treasure hunt: rewards for the points that were scored with each kind of torpedo, and
// ancient seals to explore.
#pragma once

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class TreasureHuntData : public Object {
 public:
  Signal<> changed;

  void setTreasureHuntCampRankMsg(const Value& reply);
  void changeTreasureHuntCampRankMsg(Value reply);  // after rewards were claimed
  const Value& scoreRewards() const { return scoreRewards_; }
  bool checkTreasureHuntCampRankRedPoint() const;  // a reward can be claimed

  void setTreasureAncientSealMsg(const Value& reply);
  void changeTreasureAncientSealMsg(Value reply);  // a seal was explored, or its prize claimed
  const Value& seals() const { return seals_; }
  bool checkTreasureAncientSealRedPoint() const;  // an exploration is open

  void resetData() { scoreRewards_ = seals_ = {}; }

 private:
  void announceChange();

  Value scoreRewards_, seals_;
};
