// The connection to the game server. Decodes messages when they arrive, and passes them to the
// PBManager once per frame, in order. If the connection is lost or restored, it reports that
// immediately to KeepAlive, which also reconnects.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "engine/core/Scheduler.h"
#include "engine/net/MessageFraming.h"
#include "engine/net/TcpClient.h"
#include "module/sdk/Message.h"

class ConnectManager : public Object {
 public:
  struct Address {
    std::string ip;
    int port = 0;
  };

  enum class State { Connected, ConnectFail, Disconnected };
  std::function<void(State)> stateChanged;

  // Tries the addresses in order. ConnectFail is reported only if the last one fails, too.
  void connect(std::vector<Address> addresses);
  void disconnect();  // doesn't report Disconnected; received messages are still handled
  void dropReceivedMessages() { receivedMessages_.clear(); }
  bool isConnect() const { return isConnected_; }
  bool isLoggedIn = false;                      // a player is logged in over this connection
  int connectionId = 0;                         // counts the connections
  void send(int msgId, std::string_view body);  // does nothing without a connection

 private:
  void tryAddress(size_t addressIndex);
  void receive(std::string_view bytes);
  void deliverMessages();
  void handleClosed();

  std::vector<Address> addresses_;
  Ref<TcpClient> client_;
  MessageReader messageReader_;
  std::deque<Message> receivedMessages_;
  TimerId deliveryTimer_ = 0;
  bool isConnected_ = false;
  bool isLossLogged_ = false;  // only the first loss: a server may close each new connection
};

ConnectManager& connectManager();
