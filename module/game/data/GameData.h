// The state of the match in a room. A game derives from it and adds its own state.
#pragma once

#include <cstdint>
#include <string>

#include "module/game/data/MatchWaits.h"

struct GameData {
  virtual ~GameData() = default;

  int64_t ownUserId = -1;
  int ownSeatNumber = -1;  // -1 until the player has a seat

  bool isInWaitState = true;
  MatchWaits waitReasons;      // what the match waits for
  std::string earlyEndReason;  // why the match was ended; empty while it continues
  int getMatchViewId() const {
    if (!earlyEndReason.empty()) return MATCH_VIEW_ERROR_EXIT;
    const bool isWaiting = isInWaitState || waitReasons.has(MatchWaits::History);
    return isWaiting ? waitReasons.getWaitMatchView() : int(MATCH_VIEW_PLAY);
  }
};
