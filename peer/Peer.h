// All stand-in servers of a client in one: the configuration server, the files it names, the game
// server. They listen on this machine only.
#pragma once

#include <map>
#include <string>

#include "peer/GameServer.h"
#include "peer/Signer.h"
#include "peer/net/HttpServer.h"
#include "peer/room/RoomServers.h"

class Peer {
 public:
  // A port of 0 takes a free one.
  explicit Peer(int configPort = 0, int gamePort = 0);

  std::string configServer() const;  // "127.0.0.1:8083"
  void poll();
  void goDown();  // all servers; comeUp() brings them back at the same addresses
  void comeUp();

  // Accounts, purses and facts, for a later start. Passwords are not among them: of each account
  // the next one that comes counts.
  Value players();
  void bringBack(const Value& players);

  GameServer game;
  RoomServers rooms{game};
  Signer signer;                              // x.sig is served for every x
  Value config;                               // the start-up configuration that is served
  std::map<std::string, std::string> served;  // bodies by path, before the files of the folder
  std::map<std::string, int> fetched;         // how often, by path

 private:
  std::optional<std::string> find(const std::string& path) const;
  HttpServer::Answer answer(const HttpServer::Request& request);
  void serveStore(const Value& order);
  void addRules();
  Value letIn(const Value& login);

  struct Account {
    std::string password;  // none before his first login since the start
    int64_t player;
  };
  std::map<std::string, Account> accounts_;
  std::map<int64_t, int64_t> visits_;  // of each player the newest; he comes back with it
  int guests_ = 0;
  std::unique_ptr<HttpServer> web_;  // none while it is down
  int port_;
};
