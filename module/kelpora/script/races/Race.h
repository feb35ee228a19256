// The two races: one for gold coins, one for points. Each has a zone of its own, and the same
// screens.
#pragma once

#include <array>
#include <functional>
#include <string>

#include "module/hall2/script/data/FishRooms.h"

class Node;

struct RaceKind {
  int zone;
  FishRace FishRooms::* record;
  const char *hub, *tasks, *result;       // popups
  const char *info, *taskInfo, *restart;  // messages
  const char *state, *cost, *coin;        // as the server's record calls them, and what is paid
  int currency;                           // its item
  const char* tooFew;                     // the popup for whoever has too few of it
  std::string_view figure;                // a kind of fish

  FishRace& race() const;
  const Value& match() const { return race().matchInfo; }
  // What a new start leads to and costs; "" while the race can't be taken part in.
  std::string offer() const;
  std::string newStart() const;  // with its price, as soon as that is known
  void takePart() const;         // pays for it where it costs something
  void startAnew(const Node& owner, std::function<void()> then) const;  // for its price
};

extern const std::array<RaceKind, 2> kRaces;
const RaceKind* raceOf(int zone);  // null where there is none
