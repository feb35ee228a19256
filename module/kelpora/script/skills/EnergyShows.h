// The hook and the lightning, as all seats see them.
#pragma once

#include <vector>

#include "module/kelpora/script/fish/Fish.h"
#include "module/kelpora/script/room/Room.h"

// The hook flies to the fish and pulls it to that place, where it stays stunned.
struct Throw {
  int seat = 0;
  int64_t fish = 0;
  Vec2 to;
  double seconds = 0, stunned = 0;
};
void throwHook(Room& room, Node& parent, const Throw& thrown);

// A ball of lightning flies to its fish, or to whichever it meets when that has gone; who shot it
// tells the server which one it has hit.
struct Bolt {
  int seat = 0;
  int64_t id = 0, fish = 0;
  float speed = 0;
};
void shootBolt(Room& room, Node& parent, const Bolt& bolt);
void landBolts(Room& room);  // at once, where their flight was cut short

constexpr double kChain = 1.2;  // s that the lightning takes from fish to fish
void strikeChain(Node& parent, const std::vector<Vec2>& points);
