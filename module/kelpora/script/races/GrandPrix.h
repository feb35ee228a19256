// What a grand prix shows at the upper edge: the own score, and a task against time.
#pragma once

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class GrandPrixUILayer : public Node, Parts {
 public:
  explicit GrandPrixUILayer(Room& room);

  void begin(std::vector<Bounty::Target> targets, int64_t credits, double seconds);
  void end(bool success);

 private:
  void tick();
  void showTime();
  void catchFish(int kind);

  Room& room_;
  std::vector<Bounty::Target> targets_;  // none: no task runs
  double left_ = 0;
};
