// The one connection to the game server. Bodies are decoded as they arrive and handed on once a
// frame, in order; a change of the connection is told at once.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Scheduler.h"
#include "engine/net/MessageFraming.h"
#include "engine/net/TcpClient.h"
#include "module/sdk/message/Message.h"

class ConnectManager : public Object {
 public:
  struct Address {
    std::string ip;
    int port = 0;
  };

  std::function<void(const Message&)> listener;

  // Tries the addresses in order; the last one's failure is told.
  void connect(std::vector<Address> addresses);
  void disconnect();  // nobody is told; what was received before is still handed on
  bool isConnect() const { return connected_; }
  bool isLoggedIn = false;                      // a player came in over this connection
  int connectionId = 0;                         // the how-manieth connection it is
  void send(int msgId, std::string_view body);  // dropped while there is no connection

 private:
  void open(size_t address);
  void receive(std::string_view bytes);
  void deliver();
  void closed();
  void tell(Message::State state);

  std::vector<Address> addresses_;
  Ref<TcpClient> client_;
  FrameReader frames_;
  std::deque<Message> received_;
  TimerId delivery_ = 0;
  bool connected_ = false;
};

ConnectManager& connectManager();
