// A won item: a small heap of its icons pops up, hops and flies to the winner.
#pragma once

#include "engine/scene/Node.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/public/script/utils/Purse.h"

class FallingItem : public Node {
 public:
  // `goal` is relative to the start. `hold` is released when the item appears.
  FallingItem(const RoomItem& item, int64_t count, bool isOwn, Vec2 goal, Hold hold, double delay);

 private:
  void start(const RoomItem& item, int64_t count, bool isOwn, Vec2 goal);

  Hold hold_;
};
