// Big wins elsewhere run through the upper middle of the room, one after the other.
//   auto& line = room.addChild(make<BroadcastMsgView>(room));
//   line.add({{"productId", 4}, {"rewardType", 1}, {"name", "…"}, {"fishCoin", 60'000'000}, …});
// No message of today's servers leads here.
#pragma once

#include <deque>

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class BroadcastMsgView : public PartsNode {
 public:
  explicit BroadcastMsgView(Room& room);

  void add(const Value& notice);  // unless the zone wants to hear nothing of it

 private:
  void run(double seconds);

  const Zone& zone_;
  std::deque<Value> waiting_;
};
