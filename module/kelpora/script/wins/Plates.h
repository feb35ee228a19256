// Plates: the round signs over a gun that show the coins of a good catch. The more the catch is
// worth, the more impressive is its plate.
#pragma once

#include <optional>

#include "module/kelpora/script/room/Room.h"

struct PlateWin {
  int seatNumber;
  const FishKind& fishKind;
  int64_t coins;
  int cannonLevel = 1;
  double multiplier = 0;  // the win as a multiple of the shot; 0: as defined by the kind
  // Great plates count up in stages: one more for each `multiplierPerStage` that `multiplier` is
  // above 100.
  double multiplierPerStage = 50;
  // Seconds until a panel in the middle shows the final sum, and so does the plate. 0 for no panel.
  double rewardPanelDelay = 0;
};

void showWinPlate(Room& room, const PlateWin& win);
// `plateKey` is a key of plates.json, such as "big 39". The plate shows the text of this key.
void showWinPlate(Room& room, int seatNumber, std::string_view plateKey, int64_t coins);

// The names of the nodes of plates, and of labels with the name of a prop.
constexpr std::string_view kPlateNodeName = "Plate", kPropLabelNodeName = "PropName";
// A position for a plate that is clear of other plates, and of the buttons of the player's gun
// while they are open. The names of props are at the same position until a plate removes them.
std::optional<Vec2> freePlatePosition(const Room& room, int seatNumber);
// The same, but if no position is free, the plate covers another one.
Vec2 platePosition(const Room& room, int seatNumber);
bool isPlateShown(const Room& room, int seatNumber);  // at the first position for this gun

void showLotteryWinPlate(Room& room, const SeatRecord& seat, int64_t coins);
void showArmourWinPlate(Room& room, int seatNumber, int64_t coins);

// In the middle of the room, for a catch of many fish or of a boss.
void showBigWin(Room& room, int64_t coins, double delay = 0);
// The panel with the sum for a boss that the player has caught.
void showBossWin(Room& room, int64_t coins, double delay);
