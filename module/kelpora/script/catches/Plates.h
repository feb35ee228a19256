// The plate over a gun that tells of a good catch: the more it was worth, the grander.
#pragma once

#include <optional>

#include "module/kelpora/script/room/Room.h"

struct PlateWin {
  int seat;
  const FishKind& kind;
  int64_t coins;
  int level = 1;      // of the cannon
  double times = 0;   // how much it was worth; 0: as the kind says
  double stage = 50;  // so many times more, and a great one counts a stage longer
  double trophy = 0;  // s until one tells the whole sum, and the plate, too; 0: none does
};

void showPlate(Room& room, const PlateWin& win);
void showPlate(Room& room, int seat, std::string_view which, int64_t coins);  // "big 39"

// Clear of those that are still there, and of the own gun's buttons while they are open. Names of
// props stand there, too, until a plate takes the place.
constexpr std::string_view kPlate = "Plate", kTrophy = "Trophy", kPropName = "PropName";
std::optional<Vec2> freePlace(const Room& room, int seat);
Vec2 placeForPlate(const Room& room, int seat);  // in a crowd, one over the other

void showLotteryPlate(Room& room, const SeatRecord& seat, int64_t coins);
void showArmourPlate(Room& room, int seat, int64_t coins);

// In the middle of the room, for a catch of many or a boss.
void showJackpot(Room& room, int64_t coins, double delay = 0);
// The same for a boss that the player has caught.
void showBossWin(Room& room, int64_t coins, double delay);
bool isMiddleTaken(const Room& room);  // by one of them
