// Listens on this machine only, for the stand-in servers. Clients go by numbers, which count up.
// Polled by its user; the calls come from there, and may send and close as they like.
#pragma once

#include <functional>
#include <map>
#include <string_view>

#include "engine/net/Socket.h"

class TcpServer {
 public:
  explicit TcpServer(int port = 0);  // 0 takes a free one; throws when the port is in use

  int port() const { return port_; }
  void poll();

  std::function<void(int client)> onConnected;
  std::function<void(int client, std::string_view bytes)> onData;
  std::function<void(int client)> onClosed;  // by the client or the network

  void send(int client, std::string_view bytes);  // nothing to do for one that has gone
  void close(int client);                         // when all that was sent has gone out

 private:
  struct Client {
    Socket socket;
    bool closing = false, gone = false;
  };
  void accept();
  void serve(int id, Client& client);

  Socket socket_;
  int port_ = 0, last_ = 0;
  std::map<int, Client> clients_;
};
