// The connection to the game server. Decodes messages when they arrive, and passes them to the
// listener once per frame, in order. Changes of the connection are passed on immediately. The
// listener, game/controller/KeepAlive.h, also reconnects.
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

  std::function<void(const Message&)> listener;

  // Tries the addresses in order. The listener gets ConnectFail only if the last one fails, too.
  void connect(std::vector<Address> addresses);
  void disconnect();  // doesn't report Disconnected; received messages are still handled
  bool isConnect() const { return isConnected_; }
  bool isLoggedIn = false;                      // a player is logged in over this connection
  int connectionId = 0;                         // counts the connections
  void send(int msgId, std::string_view body);  // does nothing without a connection

 private:
  void tryAddress(size_t addressIndex);
  void receive(std::string_view bytes);
  void deliverMessages();
  void handleClosed();
  void reportConnectionState(Message::State state);

  std::vector<Address> addresses_;
  Ref<TcpClient> client_;
  MessageReader messageReader_;
  std::deque<Message> receivedMessages_;
  TimerId deliveryTimer_ = 0;
  bool isConnected_ = false;
  bool isLossLogged_ = false;  // only the first loss: a server may close each new connection
};

ConnectManager& connectManager();
