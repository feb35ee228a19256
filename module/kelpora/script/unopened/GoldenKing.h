// The animation for a king of gold fish, which pays its value several times. Copies of the fish
// leap out, then the multiplier is shown. A small win is shown on the plate over the seat's gun, a
// big one in the middle for all players.
//
// No server message triggers this yet. Only FishTestLayer does, the test panel for developers.
#pragma once

#include <functional>

#include "module/kelpora/script/room/Room.h"

struct KingWin {
  const FishKind& king;
  int multiplier;
  int64_t coins;
  int seatNumber;
};

void showKingWin(Room& room, Vec2 fishPosition, const KingWin& win,
                 std::function<void()> done = {});
