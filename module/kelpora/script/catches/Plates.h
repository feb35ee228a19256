// The plate over a gun that tells of a good catch: the more it was worth, the grander.
#pragma once

#include "module/kelpora/script/room/Room.h"

struct PlateWin {
  int seat;
  const FishKind& kind;
  int64_t coins;
  int level = 1;      // of the cannon
  double times = 0;   // how much it was worth; 0: as the kind says
  double stage = 50;  // so many times more, and a great one counts a stage longer
};

void showPlate(Room& room, const PlateWin& win);
void showPlate(Room& room, int seat, std::string_view which, int64_t coins);  // "big 39"

void showLotteryPlate(Room& room, const SeatRecord& seat, int64_t coins);
void showArmourPlate(Room& room, int seat, int64_t coins);

// In the middle of the room, for a catch of many or a boss.
void showJackpot(Room& room, int64_t coins, double delay = 0);
// A boss with a plate of his own; that of another seat stands there, and is smaller.
void showBossWin(Room& room, int seat, int64_t coins, double delay);
