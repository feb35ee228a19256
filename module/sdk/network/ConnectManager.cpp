#include "module/sdk/network/ConnectManager.h"

#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "module/sdk/pb/PBManager.h"

void ConnectManager::connect(std::vector<Address> addresses) {
  disconnect();
  ++connectionId;
  addresses_ = std::move(addresses);
  delivery_ = scheduler().everyFrame(this, [this](double) { deliver(); });
  open(0);
}

void ConnectManager::open(size_t address) {
  if (address >= addresses_.size()) return reportState(Message::ConnectFail);
  const Address to = addresses_[address];
  client_ = make<TcpClient>(
      to.ip, to.port, this, [this, address, to](auto event, std::string_view bytes) {
        switch (event) {
          case TcpClient::Event::Connected:
            connected_ = true;
            return reportState(Message::Connected);
          case TcpClient::Event::Data:
            return receive(bytes);
          case TcpClient::Event::Closed:
            return closed();
          case TcpClient::Event::ConnectFailed:
            logWarn("can't connect to the game server %s:%d", to.ip.c_str(), to.port);
            return open(address + 1);
        }
      });
}

// First handles the messages that arrived before the server closed the connection. One of them may
// be the reply to the login.
void ConnectManager::closed() {
  deliver();
  if (!connected_) return;
  if (!std::exchange(isLossLogged_, true)) logWarn("lost the connection to the game server");
  reportState(Message::Disconnected);
}

void ConnectManager::disconnect() {
  if (client_) client_->close();
  client_ = nullptr;
  scheduler().cancel(delivery_);
  frames_ = {};  // drops an incomplete message
  connected_ = isLoggedIn = false;
}

void ConnectManager::send(int msgId, std::string_view body) {
  if (connected_) client_->send(packFrame(msgId, body));
}

void ConnectManager::receive(std::string_view bytes) {
  frames_.take(bytes, [this](int32_t id, std::string_view body) {
    if (body.empty() && id <= 0) return;
    Value data = pbManager().decode(id, body);  // if the body is empty, all fields are 0
    received_.push_back({.msgId = id, .data = std::move(data)});
  });
}

void ConnectManager::deliver() {
  while (!received_.empty()) {
    const Message message = std::move(received_.front());
    received_.pop_front();
    guarded([&] { listener(message); });
  }
}

void ConnectManager::reportState(Message::State state) { listener({.state = state}); }
