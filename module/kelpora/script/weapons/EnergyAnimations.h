// The animations of the hook and the lightning, for all seats.
#pragma once

#include <vector>

#include "module/kelpora/script/fish/Fish.h"
#include "module/kelpora/script/room/Room.h"

// The hook flies to the fish and pulls it to `destination`, where the fish stays stunned.
struct HookThrow {
  int seatNumber = 0;
  int64_t fishId = 0;
  Vec2 destination;
  // Until the hook is back, and how long the fish is stunned after that.
  double totalSeconds = 0, stunSeconds = 0;
};
void throwHook(Room& room, Node& parent, const HookThrow& hookThrow);

// A ball of lightning flies to its fish. If the fish has disappeared, it flies on until it meets
// another one. If the local player has shot it, the client reports to the server which fish it has
// hit.
struct Bolt {
  int seatNumber = 0;
  int64_t id = 0, fishId = 0;
  float speed = 0;  // points per second
};
void shootBolt(Room& room, Node& parent, const Bolt& bolt);
void reportPendingBoltHits(Room& room);  // reports the hits now, if the flight is interrupted

constexpr double kChainSeconds = 1.2;  // while the lightning between the fish is visible
void showLightningChain(Node& parent, const std::vector<Vec2>& fishPositions);
