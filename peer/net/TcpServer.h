// A TCP server for tests. It accepts connections from this machine only. Each client gets a new
// number. Call poll() regularly: it calls the functions below, which may use send() and close().
#pragma once

#include <functional>
#include <map>
#include <string_view>

#include "engine/net/Socket.h"

class TcpServer {
 public:
  explicit TcpServer(int port = 0);  // 0 for any free port; throws if the port is in use

  int port() const { return port_; }
  void poll();

  std::function<void(int client)> onConnected;
  std::function<void(int client, std::string_view bytes)> onData;
  std::function<void(int client)> onClosed;  // not called after close()

  void send(int client, std::string_view bytes);  // does nothing if the client has disconnected
  void close(int client);                         // after everything has been sent

 private:
  struct Client {
    Socket socket;
    bool isClosing = false, isClosed = false;
  };
  void accept();
  void serve(int id, Client& client);

  Socket listeningSocket_;
  int port_ = 0, lastClientId_ = 0;
  std::map<int, Client> clients_;
};
