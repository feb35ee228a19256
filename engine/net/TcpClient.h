// A TCP connection to a server. It starts to connect when it is created, and is processed in each
// frame. If the host has several addresses (IPv6 or IPv4), they are tried in turn, until one is
// reached or 3 s have passed since the name was looked up. The connection is closed when its owner
// is deleted.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Object.h"
#include "engine/core/Scheduler.h"
#include "engine/net/Socket.h"

class TcpClient : public Object {
 public:
  enum class Event {
    Connected,
    Data,           // received bytes, split anywhere
    Closed,         // by the server or the network
    ConnectFailed,  // after 3 s
  };
  using Listener = std::function<void(Event event, std::string_view bytes)>;

  TcpClient(const std::string& host, int port, const Object* owner, Listener listener);
  ~TcpClient() override;

  bool isConnected() const { return bool(socket_); }
  void send(std::string_view bytes);  // does nothing without a connection
  void close();                       // the listener isn't called any more

 private:
  struct Connector;

  void poll();
  void continueConnecting();
  void receive();
  // Calls the listener. Returns false if the client was closed or deleted, or its owner deleted.
  bool callListenerAndCheckOpen(Event event, std::string_view bytes = {});

  AliveCheck owner_;
  Listener listener_;
  std::unique_ptr<Connector> connector_;  // while connecting
  Socket socket_;                         // once connected
  TimerId timer_ = 0;
};
