// The rooms of the fishing game, one for each zone: it opens with its first player and closes
// behind the last. Whoever loses his line keeps his seat for a minute.
#pragma once

#include <list>

#include "peer/GameServer.h"

class RoomServer;

class RoomServers {
 public:
  static constexpr int kGame = 100;

  explicit RoomServers(GameServer& server);
  ~RoomServers();

  void poll();
  RoomServer* roomOf(int64_t player);  // where he sits, or null
  RoomServer* anyRoom();               // one of them, or null

 private:
  Value enter(const Value& request, Value replies);
  void lineLost(int client);

  GameServer& server_;
  std::list<RoomServer> rooms_;
};
