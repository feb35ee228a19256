// The two races: one for gold coins, one for points. Each has its own zone, but they share their
// windows.
#pragma once

#include <array>
#include <functional>
#include <string>

#include "module/hall2/script/data/FishRooms.h"

class Node;

struct RaceKind {
  int zone;
  FishRace FishRooms::* record;
  const char *hubPopup, *tasksPopup, *resultPopup;
  const char *infoRequest, *taskInfoRequest, *restartRequest;  // messages
  // Fields of the server's record; the name of the currency.
  const char *stateField, *costField, *currencyName;
  int currency;             // the item that a new start costs
  const char* tooFewPopup;  // the popup if the player doesn't have enough of it
  std::string_view figure;  // the kind of fish in the window

  FishRace& race() const;
  const Value& match() const { return race().matchInfo; }
  // The text of the button that enters the race, with the price if there is one. "" if the player
  // can't take part now.
  std::string buttonText() const;
  std::string restartText() const;  // the text for a new start, with the price if it is known
  void enter() const;               // enters the race, and pays for it if necessary
  void payRestart(const Node& owner, std::function<void()> paid) const;  // pays for a new start
};

extern const std::array<RaceKind, 2> kRaces;
const RaceKind* raceOf(int zone);  // null if the zone has no race
