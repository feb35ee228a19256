// What a room's screens know of the match that is played there. A game derives from it and adds
// what it counts.
#pragma once

#include <cstdint>
#include <string>

enum VQMatchViewDef {
  MATCH_VIEW_ROUND_WAIT = 1,  // until the room can be played in
  MATCH_VIEW_ERROR_EXIT = 7,
  MATCH_VIEW_PLAY = 55,
};

struct GameData {
  virtual ~GameData() = default;

  int64_t userId = -1;
  int selfSeat = -1;  // none yet

  bool isInWaitState = true;
  std::string errExitTips;  // why the match is over
  int getMatchView() const {
    if (!errExitTips.empty()) return MATCH_VIEW_ERROR_EXIT;
    return isInWaitState ? MATCH_VIEW_ROUND_WAIT : MATCH_VIEW_PLAY;
  }
};
