// The sea tasks: five boards of tasks, chests for the points of the day, and a prize draw that
// costs points.
#pragma once

#include <array>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class SeaTaskData : public Object {
 public:
  Signal<> changed;

  void setMaritimeMissionInfoMsg(const Value& reply);
  void changeMaritimeMissionTaskInfo(Value reply);  // the reply to a claim, a chest or a draw
  const Value& getMaritimeMissionInfo() const { return info_; }

  enum Board { Daily = 1, DayCard, WeekCard, Achievements, Master };
  const Value& board(int boardNumber) const { return boards_.at(boardNumber - 1); }
  int64_t voyagePoints = 0, achievementPoints = 0;

  bool findMaritimeMissionTaskIsHaveBaoXiangAward() const;  // a chest can be opened
  bool findMaritimeMissionTaskIsCanChou() const;            // there are enough points for the draw
  bool hasClaimableChestOrTask() const;                     // a chest, or a task of any board

  void resetData() {
    info_ = {};
    boards_ = {};
    voyagePoints = achievementPoints = 0;
  }

 private:
  void addPoints(const Value& items);
  void announceChange();

  Value info_;
  std::array<Value, Master> boards_;
};
