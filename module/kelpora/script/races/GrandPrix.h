// The panel of a grand prix at the upper edge: a task with a time limit, and the scores.
#pragma once

#include "module/kelpora/script/races/TaskFish.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class GrandPrixUILayer : public PartsNode {
 public:
  explicit GrandPrixUILayer(Room& room);

  void begin(std::vector<Bounty::Target> targets, int64_t credits, double seconds);
  void end(bool isDone);

 private:
  void tick();
  void showTime();
  void catchFish(int kind);

  TaskFish* taskFish_;
  std::vector<Bounty::Target> targets_;  // empty if no task is running
  double secondsLeft_ = 0;
};
