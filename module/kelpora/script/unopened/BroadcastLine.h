// A line of scrolling text in the upper middle of the room. It shows big wins in other rooms, one
// after the other.
//   auto& line = room.addChild(make<BroadcastMsgView>(room));
//   line.add({{"productId", 4}, {"rewardType", 1}, {"name", "…"}, {"fishCoin", 60'000'000}, …});
// The game doesn't open it yet.
#pragma once

#include <deque>

#include "module/kelpora/script/room/Room.h"
#include "module/public/script/mvc/Parts.h"

class BroadcastMsgView : public PartsNode {
 public:
  explicit BroadcastMsgView(Room& room);

  void add(const Value& notice);  // ignored if no rule of the zone (Zone::noticeRules) fits

 private:
  void advance(double seconds);

  const Zone& zone_;
  std::deque<Value> pendingNotices_;
};
