// The state of the match in a room. A game derives from it and adds its own state.
#pragma once

#include <cstdint>
#include <string>

#include "module/game/data/match/MatchWaits.h"

struct GameData {
  virtual ~GameData() = default;

  int64_t userId = -1;
  int selfSeat = -1;  // -1 until the player has a seat

  bool isInWaitState = true;
  MatchWaits waits;         // what the match waits for
  std::string errExitTips;  // why the match was ended; empty while it continues
  int getMatchView() const {
    if (!errExitTips.empty()) return MATCH_VIEW_ERROR_EXIT;
    const bool isWaiting = isInWaitState || waits.has(MatchWaits::History);
    return isWaiting ? waits.getWaitMatchView() : int(MATCH_VIEW_PLAY);
  }
};
