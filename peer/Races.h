// The two races: what a start costs and brings, and the items that they are counted in.
#pragma once

#include "engine/core/Value.h"
#include "peer/Inventory.h"

class GameServer;

struct RaceRules {
  enum State { Free, Running, Over };  // as the game is told

  int zone;
  const char* state;            // the fact that says how far the player is
  const char *bullets, *score;  // what he has of them
  const char* award;            // the message that ends his race
  const char* tasks;            // the request for them
  const char* caught;           // the fact that says how many of each task's fish he has
  const char* taskAward;        // the message that pays for one
  State first = Free;
  bool forCoins = true;  // which shots cost and fish bring
};

const RaceRules* raceIn(int zone);  // null: there is none
void startRace(const RaceRules& race, Inventory& purse, Value& facts);
void addRaces(GameServer& game);  // those that begin anew, for money
