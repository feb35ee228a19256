// Plates: the round signs over a gun that show the coins of a good catch. The more the catch is
// worth, the more impressive is its plate.
#pragma once

#include <optional>

#include "module/kelpora/script/room/Room.h"

struct PlateWin {
  int seat;
  const FishKind& kind;
  int64_t coins;
  int level = 1;     // of the cannon
  double times = 0;  // the win as a multiple of the shot; 0: as defined by the kind
  // Great plates count up in stages: one more for each `stage` that `times` is above 100.
  double stage = 50;
  // Seconds until a panel in the middle shows the final sum, and so does the plate. 0 for no panel.
  double panelDelay = 0;
};

void showPlate(Room& room, const PlateWin& win);
// `which` is a key of plates.json, such as "big 39". The plate shows the text of this key.
void showPlate(Room& room, int seat, std::string_view which, int64_t coins);

// A place for a plate that is clear of other plates, and of the buttons of the player's gun while
// they are open. The names of props are in the same place until a plate removes them.
constexpr std::string_view kPlate = "Plate", kTrophy = "Trophy", kPropName = "PropName";
std::optional<Vec2> freePlace(const Room& room, int seat);
Vec2 placeForPlate(const Room& room, int seat);  // if no place is free, it covers another plate

void showLotteryPlate(Room& room, const SeatRecord& seat, int64_t coins);
void showArmourPlate(Room& room, int seat, int64_t coins);

// In the middle of the room, for a catch of many fish or of a boss.
void showBigWin(Room& room, int64_t coins, double delay = 0);
// The same for a boss that the player has caught.
void showBossWin(Room& room, int64_t coins, double delay);
bool isMiddleTaken(const Room& room);  // one of them is displayed
