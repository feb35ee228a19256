// The test servers: all servers that a client needs, in one object. They are the configuration
// server, a file server for updates and pictures, and the game server. They accept connections from
// this machine only.
#pragma once

#include <map>
#include <string>

#include "peer/Signer.h"
#include "peer/net/HttpServer.h"
#include "peer/room/RoomServers.h"
#include "peer/server/GameServer.h"

class TestServers {
 public:
  // Port 0 means any free port.
  explicit TestServers(int configPort = 0, int gamePort = 0);

  std::string configServerAddress() const;  // the address, "127.0.0.1:8083"
  void poll();
  void stop();  // stops all servers; start() starts them again on the same ports
  void start();

  // The accounts and what the players own, to save them and restore them at the next start.
  // Passwords are not saved. After a restart, the first password used for an account becomes its
  // password.
  Value playersToSave();
  void restorePlayers(const Value& savedPlayers);

  GameServer game;
  RoomServers rooms{game};
  Signer signer;                                   // signs the files: x.sig is the signature of x
  Value config;                                    // the start-up configuration for clients
  std::map<std::string, std::string> servedFiles;  // contents by path; they replace files on disk
  std::map<std::string, int> downloadCounts;       // how often each path was requested

 private:
  std::optional<std::string> contentAt(const std::string& path) const;
  HttpServer::Response handleRequest(const HttpServer::Request& request);
  void handleOrder(const Value& order);
  void addAllHandlers();
  Value handleLogin(const Value& login);
  Value countPlayTime(Value replies);

  struct Account {
    std::string password;  // empty until the first login after a restart
    int64_t player;
  };
  std::map<std::string, Account> accounts_;
  // By player: the id needed to reconnect to the last login.
  std::map<int64_t, int64_t> reconnectionIds_;
  int guestCount_ = 0;
  std::unique_ptr<HttpServer> httpServer_;  // null while the servers are down
  int httpPort_;
};
