// The animations of the hook and the lightning, for all seats.
#pragma once

#include <vector>

#include "module/kelpora/script/fish/Fish.h"
#include "module/kelpora/script/room/Room.h"

// The hook flies to the fish and pulls it to the point `to`, where the fish stays stunned.
struct HookThrow {
  int seat = 0;
  int64_t fishId = 0;
  Vec2 to;
  double flightSeconds = 0, stunSeconds = 0;
};
void throwHook(Room& room, Node& parent, const HookThrow& hookThrow);

// A ball of lightning flies to its fish. If the fish has disappeared, it flies on until it meets
// another one. If the local player has shot it, the client reports to the server which fish it has
// hit.
struct Bolt {
  int seat = 0;
  int64_t id = 0, fishId = 0;
  float speed = 0;
};
void shootBolt(Room& room, Node& parent, const Bolt& bolt);
void reportBoltHits(Room& room);  // reports the hits now, if the flight is interrupted

constexpr double kChainSeconds = 1.2;  // while the lightning between the fish is visible
void strikeChain(Node& parent, const std::vector<Vec2>& points);
