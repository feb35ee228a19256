// A won item: a small heap of its icons pops up, hops and flies to the winner.
#pragma once

#include "engine/node/Node.h"
#include "module/kelpora/script/data/TableItem.h"
#include "module/public/script/utils/Purse.h"

class FallingItem : public Node {
 public:
  // `goalOffset` is relative to the start. `heldBackItem` is released when the item appears.
  FallingItem(const RoomItem& item, int64_t amount, bool isOwn, Vec2 goalOffset,
              HeldBackWin heldBackItem, double delay);

 private:
  void start(const RoomItem& item, int64_t amount, bool isOwn, Vec2 goalOffset);

  HeldBackWin heldBackItem_;
};
