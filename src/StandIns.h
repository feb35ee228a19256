// The stand-in servers inside the game's own process, for a build whose settings name no others. A
// walk may command them; docs/walks.md says how.
#pragma once

#include "engine/core/Object.h"
#include "engine/walk/Walk.h"
#include "peer/Peer.h"
#include "peer/room/RoomServer.h"

class StandIns : public Object {
 public:
  StandIns();

  std::string address() const { return peer_.configServer(); }
  std::string updateKey() const { return peer_.signer.publicKey(); }
  void addSteps(Walk& walk, const std::string& folder);

 private:
  std::string command(const std::vector<std::string>& words, const std::string& folder);
  std::string push(const std::string& message, const Value& record, const std::string& seat);
  RoomServer::Seat* seatCalled(const std::string& number);  // the player's own without a number

  Peer peer_;
};
