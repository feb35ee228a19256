// The two races in rooms: a player has a number of bullets and collects points. Defines the items
// and messages of each race, and handles the requests to start again.
#pragma once

#include "engine/core/Value.h"
#include "peer/Inventory.h"

class GameServer;

struct RaceRules {
  enum State { Free, Running, Over };  // the numbers are part of the protocol

  int zone;
  const char* stateFact;                // the fact with the player's State
  const char *bulletsItem, *scoreItem;  // the names of the items that count them
  const char* bonusItem;                // its count is the time until which fish give more points
  const char* endMessage;               // the message that ends the race
  const char* taskRequest;              // the request for the tasks
  const char* caughtFact;               // the fact with the number of fish caught for each task
  const char* taskMessage;              // the message with the reward for a task
  State initialState = Free;            // before the fact is set
  bool isForCoins = true;               // shots cost coins, and fish give coins
};

const RaceRules* raceIn(int zone);  // null if the zone has no race
void startRace(const RaceRules& race, Inventory& inventory, Value& facts);
void addRaces(GameServer& game);  // adds the handlers that start a race again, for gold or diamonds
