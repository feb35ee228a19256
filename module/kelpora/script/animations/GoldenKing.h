// A king of gold fish pays many times: copies of him leap out, and a plate tells how many times. A
// small win flies to the seat's own plate, a great one is for all to see in the middle.
// No message of today's servers leads here, only the panel in which developers try a room.
#pragma once

#include <functional>

#include "module/kelpora/script/room/Room.h"

struct KingWin {
  const FishKind& king;
  int times;
  int64_t coins;
  int seat;
};

void showKing(Room& room, Vec2 at, const KingWin& win, std::function<void()> then = {});
