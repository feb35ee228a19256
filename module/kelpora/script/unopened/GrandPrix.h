// The panel of a grand prix at the upper edge: a task with a time limit, and the scores.
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/kelpora/script/tasks/TaskFish.h"
#include "module/public/script/mvc/Parts.h"

class GrandPrixUILayer : public PartsNode {
 public:
  explicit GrandPrixUILayer(Room& room);

  void beginTask(std::vector<Bounty::CatchTarget> targets, int64_t rewardScore,
                 double totalSeconds);
  void endTask(bool isDone);

 private:
  void tick();
  void showTime();
  void countCatch(int kindId);

  TaskFishBar* taskFishBar_;
  std::vector<Bounty::CatchTarget> targets_;  // empty if no task is running
  double secondsLeft_ = 0;
};
