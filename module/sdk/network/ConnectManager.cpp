#include "module/sdk/network/ConnectManager.h"

#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "module/sdk/pb/PBManager.h"

void ConnectManager::connect(std::vector<Address> addresses) {
  disconnect();
  ++connectionId;
  addresses_ = std::move(addresses);
  deliveryTimer_ = scheduler().everyFrame(this, [this](double) { deliver(); });
  open(0);
}

void ConnectManager::open(size_t index) {
  if (index >= addresses_.size()) return reportState(Message::ConnectFail);
  const Address address = addresses_[index];
  client_ = make<TcpClient>(
      address.ip, address.port, this, [this, index, address](auto event, std::string_view bytes) {
        switch (event) {
          case TcpClient::Event::Connected:
            isConnected_ = true;
            return reportState(Message::Connected);
          case TcpClient::Event::Data:
            return receive(bytes);
          case TcpClient::Event::Closed:
            return handleClosed();
          case TcpClient::Event::ConnectFailed:
            logWarn("can't connect to the game server %s:%d", address.ip.c_str(), address.port);
            return open(index + 1);
        }
      });
}

// First handles the messages that arrived before the server closed the connection. One of them may
// be the reply to the login.
void ConnectManager::handleClosed() {
  deliver();
  if (!isConnected_) return;
  if (!std::exchange(isLossLogged_, true)) logWarn("lost the connection to the game server");
  reportState(Message::Disconnected);
}

void ConnectManager::disconnect() {
  if (client_) client_->close();
  client_ = nullptr;
  scheduler().cancel(deliveryTimer_);
  frameReader_ = {};  // drops an incomplete message
  isConnected_ = isLoggedIn = false;
}

void ConnectManager::send(int msgId, std::string_view body) {
  if (isConnected_) client_->send(packFrame(msgId, body));
}

void ConnectManager::receive(std::string_view bytes) {
  frameReader_.take(bytes, [this](int32_t id, std::string_view body) {
    if (body.empty() && id <= 0) return;
    Value data = pbManager().decode(id, body);  // if the body is empty, all fields are 0
    receivedMessages_.push_back({.msgId = id, .data = std::move(data)});
  });
}

void ConnectManager::deliver() {
  while (!receivedMessages_.empty()) {
    const Message message = std::move(receivedMessages_.front());
    receivedMessages_.pop_front();
    guarded([&] { listener(message); });
  }
}

void ConnectManager::reportState(Message::State state) { listener({.state = state}); }
