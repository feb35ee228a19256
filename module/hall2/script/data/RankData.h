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
    const int64_t boardType = reply["rankType"].toInt();
    if (boardType < 1 || boardType > int64_t(boards_.size())) return;
    boards_[boardType - 1] = reply;
    receivedAt_[boardType - 1] = steadySeconds();
    changed(int(boardType));
  }
  // {rankType, version, ranks}; null until it has arrived.
  const Value& getRank(int boardType) const { return boards_.at(boardType - 1); }
  bool isUpToDate(int boardType) const {  // the server updates them every hour
    return getRank(boardType) && steadySeconds() < receivedAt_[boardType - 1] + kSecondsPerHour;
  }

  void resetData() { boards_ = {}; }

 private:
  std::array<Value, 4> boards_;
  std::array<double, 4> receivedAt_{};  // seconds of the steady clock
};
