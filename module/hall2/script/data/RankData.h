// The leaderboards, as the server sent them last.
#pragma once

#include <array>

#include "engine/core/Clock.h"
#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class RankData : public Object {
 public:
  Signal<int> changed;  // with the type of the board, 1 to 4

  void setRank(const Value& reply) {
    const int64_t type = reply["rankType"].toInt();
    if (type < 1 || type > int64_t(boards_.size())) return;
    boards_[type - 1] = reply;
    receivedAt_[type - 1] = steadySeconds();
    changed(int(type));
  }
  // {rankType, version, ranks}; null until it has arrived.
  const Value& getRank(int type) const { return boards_.at(type - 1); }
  bool isCurrent(int type) const {  // the server updates them every hour
    return getRank(type) && steadySeconds() < receivedAt_[type - 1] + kSecondsPerHour;
  }

  void resetData() { boards_ = {}; }

 private:
  std::array<Value, 4> boards_;
  std::array<double, 4> receivedAt_{};  // seconds of the steady clock
};
