// The fish that the tasks of a race require, side by side, with the number of caught ones.
#pragma once

#include <vector>

#include "engine/node/Node.h"
#include "module/kelpora/script/room/Bounty.h"

class TaskFishBar : public Node {
 public:
  // A race describes its targets like the bounty, which is another feature.
  void show(const std::vector<Bounty::CatchTarget>& targets);

 private:
  std::vector<int> kindIds_;
};
