// The two races in rooms: a player has a number of bullets and collects points. Defines the items
// and messages of each race, and handles the requests to start again.
#pragma once

#include "engine/core/Value.h"
#include "peer/server/Inventory.h"

class GameServer;

struct RaceRules {
  enum State { FreeToStart, Running, Over };  // the numbers are part of the protocol

  int zone;
  const char* stateFact;                // the fact with the player's State
  const char *bulletsItem, *scoreItem;  // the names of the items that count them
  const char* bonusEndTimeItem;         // its count is the time until which fish give more points
  const char* endMessage;               // the message that ends the race
  const char* taskRequest;              // the request for the tasks
  const char* caughtCountsFact;         // the fact with the number of fish caught for each task
  const char* taskRewardMessage;        // the message with the reward for a task
  bool usesCoins = true;                // shots cost coins, and fish give coins
};

const RaceRules* raceIn(int zone);  // null if the zone has no race
void startRace(const RaceRules& race, Inventory& inventory, Value& playerFacts);
// Adds the handlers that start a race again, for gold or diamonds.
void addRaceHandlers(GameServer& game);
