/*
 * Carries bytes between the socket and the PBManager. Incoming bytes are split into messages and
 * decoded at once, but wait in receivedMessages_ until the frame timer or the closing of the
 * connection delivers them. Changes of state go straight to stateChanged, which must be set before
 * connect().
 */
#include "module/sdk/pb/ConnectManager.h"

#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "module/sdk/pb/PBManager.h"

void ConnectManager::connect(std::vector<Address> addresses) {
  disconnect();
  // Requests that were sent before carry the old number, so BaseMsg no longer takes them for
  // recent ones.
  ++connectionId;
  addresses_ = std::move(addresses);
  deliveryTimer_ = scheduler().everyFrame(this, [this](double) { deliverMessages(); });
  tryAddress(0);
}

void ConnectManager::tryAddress(size_t addressIndex) {
  // With two addresses, index 2 ends the search. An empty list fails at once.
  if (addressIndex >= addresses_.size()) return stateChanged(State::ConnectFail);
  const Address address = addresses_[addressIndex];
  client_ = make<TcpClient>(address.ip, address.port, this,
                            [this, addressIndex, address](auto event, std::string_view bytes) {
                              switch (event) {
                                case TcpClient::Event::Connected:
                                  isConnected_ = true;
                                  return stateChanged(State::Connected);
                                case TcpClient::Event::Data:
                                  return receive(bytes);
                                case TcpClient::Event::Closed:
                                  return handleClosed();
                                case TcpClient::Event::ConnectFailed:
                                  logWarn("can't connect to the game server %s:%d",
                                          address.ip.c_str(), address.port);
                                  return tryAddress(addressIndex + 1);
                              }
                            });
}

// First handles the messages that arrived before the server closed the connection. One of them may
// be the reply to the login.
void ConnectManager::handleClosed() {
  deliverMessages();
  // A message handled just now may have led to disconnect(). Then the end was intended and isn't
  // reported.
  if (!isConnected_) return;
  if (!std::exchange(isLossLogged_, true)) logWarn("lost the connection to the game server");
  stateChanged(State::Disconnected);
}

void ConnectManager::disconnect() {
  if (client_) client_->close();
  client_ = nullptr;
  scheduler().cancel(deliveryTimer_);
  messageReader_ = {};  // drops an incomplete message
  isConnected_ = isLoggedIn = false;
}

void ConnectManager::send(int msgId, std::string_view body) {
  if (isConnected_) client_->send(packMessage(msgId, body));
}

void ConnectManager::receive(std::string_view bytes) {
  messageReader_.readMessages(bytes, [this](int32_t msgId, std::string_view body) {
    // A message with a positive id is valid without a body.
    if (body.empty() && msgId <= 0) return;
    Value data = pbManager().decode(msgId, body);  // if the body is empty, all fields are 0
    receivedMessages_.push_back({.msgId = msgId, .data = std::move(data)});
  });
}

void ConnectManager::deliverMessages() {
  while (!receivedMessages_.empty()) {
    // The message is taken out first, because its handler may clear the queue with
    // dropReceivedMessages(). An error in one handler doesn't stop the messages after it.
    const Message message = std::move(receivedMessages_.front());
    receivedMessages_.pop_front();
    runAndReportErrors([&] { pbManager().handle(message); });
  }
}
