// What a grand prix shows at the upper edge: a task against time, and the scores.
#pragma once

#include "module/kelpora/script/races/TaskFish.h"
#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class GrandPrixUILayer : public PartsNode {
 public:
  explicit GrandPrixUILayer(Room& room);

  void begin(std::vector<Bounty::Target> targets, int64_t credits, double seconds);
  void end(bool success);

 private:
  void tick();
  void showTime();
  void catchFish(int kind);

  TaskFish* tasks_;
  std::vector<Bounty::Target> targets_;  // none: no task runs
  double left_ = 0;
};
