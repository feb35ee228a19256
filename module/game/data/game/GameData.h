// What a room's screens know of the match that is played there. A game derives from it and adds
// what it counts.
#pragma once

#include <cstdint>
#include <string>

#include "module/game/data/match/MatchWaits.h"

struct GameData {
  virtual ~GameData() = default;

  int64_t userId = -1;
  int selfSeat = -1;  // none yet

  bool isInWaitState = true;
  MatchWaits waits;         // for what
  std::string errExitTips;  // why the match is over
  int getMatchView() const {
    if (!errExitTips.empty()) return MATCH_VIEW_ERROR_EXIT;
    const bool isWaiting = isInWaitState || waits.has(MatchWaits::History);
    return isWaiting ? waits.getWaitMatchView() : int(MATCH_VIEW_PLAY);
  }
};
