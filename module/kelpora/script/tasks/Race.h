// The two races: one for gold coins, one for points. A race is a contest: the players with the best
// scores win prizes. Each race has its own zone, but they share their windows.
#pragma once

#include <array>
#include <functional>
#include <string>

#include "module/hall2/script/data/FishRooms.h"
#include "module/sdk/pb/Ask.h"

class Node;

struct RaceKind {
  int zoneId;
  FishRace FishRooms::* serverDataField;
  // The keys of the popups.
  const char *mainPopup, *tasksPopup, *resultPopup;
  const char *infoRequest, *taskInfoRequest, *restartRequest;  // messages
  // Fields of the server's record; the name of the currency.
  const char *stateField, *costField, *currencyName;
  int currencyId;                   // the item that a new start costs
  const char* notEnoughMoneyPopup;  // the popup if the player doesn't have enough of it
  std::string_view figureName;      // the fish in the main window

  FishRace& serverData() const;
  const Value& matchInfo() const { return serverData().matchInfo; }
  bool isOver() const;  // the player has to pay for a new start
  // Updates matchInfo(), see loadFromServer(). `done` is called after each update.
  void requestInfo(const Node& owner, ReplyCallback done = {}) const;
  // The text of the button that enters the race, with the price if there is one. "" if the player
  // can't take part now.
  std::string enterButtonText() const;
  std::string restartButtonText() const;  // the text for a new start, with the price if it is known
  void enter() const;                     // enters the race, and pays for it if necessary
  void payForRestart(const Node& owner, std::function<void()> onPaid) const;
};

extern const std::array<RaceKind, 2> kRaces;
const RaceKind* raceOf(int zoneId);  // null if the zone has no race
