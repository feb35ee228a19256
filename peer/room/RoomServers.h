// The rooms of the fishing game, one for each zone. A room opens with its first player and closes
// after the last one has left. If a player loses his connection, he keeps his seat for a minute.
#pragma once

#include <list>

#include "peer/server/GameServer.h"

class RoomServer;

class RoomServers {
 public:
  static constexpr int kGameId = 100;

  explicit RoomServers(GameServer& server);
  ~RoomServers();

  void poll();
  RoomServer* roomOf(int64_t player);  // the player's room, or null
  RoomServer* anyRoom();               // one of them, or null

 private:
  // Gets the replies from the request's file, and returns the replies to send.
  Value enter(const Value& request, Value repliesFromFile);
  void handleDisconnection(int clientId);

  GameServer& server_;
  std::list<RoomServer> rooms_;
};
