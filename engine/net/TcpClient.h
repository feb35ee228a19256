// A connection to a server. It begins to connect when it is made, and is polled once a frame. A
// host with several addresses, IPv6 or IPv4, has them tried in turn until one answers or 3 s have
// passed since they were known. The connection belongs to an owner and closes with it.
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
    Data,           // the next run of bytes, cut anywhere
    Closed,         // the connection ended, by the peer or the network
    ConnectFailed,  // after 3 s
  };
  using Listener = std::function<void(Event event, std::string_view bytes)>;

  TcpClient(const std::string& host, int port, const Object* owner, Listener listener);
  ~TcpClient() override;

  bool isConnected() const { return bool(socket_); }
  void send(std::string_view bytes);  // dropped while there is no connection
  void close();                       // from now on the listener hears nothing

 private:
  struct Search;

  void poll();
  void connect();
  void receive();
  bool tell(Event event, std::string_view bytes = {});  // answers whether there may be more to tell

  AliveCheck owner_;
  Listener listener_;
  std::unique_ptr<Search> search_;  // while connecting
  Socket socket_;                   // once connected
  TimerId timer_ = 0;
};
