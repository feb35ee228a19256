// The fish that the tasks of a race require, side by side, with the number of caught ones.
#pragma once

#include <vector>

#include "engine/scene/Node.h"
#include "module/kelpora/script/room/Bounty.h"

class TaskFish : public Node {
 public:
  void show(const std::vector<Bounty::Target>& targets);

 private:
  std::vector<int> kinds_;
};
