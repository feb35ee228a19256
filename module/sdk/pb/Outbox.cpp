#include "module/sdk/pb/Outbox.h"

#include <algorithm>

#include "module/sdk/pb/ConnectManager.h"

void Outbox::sendAndKeep(int msgId, const std::string& key, std::string body) {
  auto request = std::ranges::find_if(requests_, [&](const KeptRequest& other) {
    return other.playerId == playerId_ && other.msgId == msgId && other.key == key;
  });
  if (request == requests_.end())
    request = requests_.insert(request, {playerId_, msgId, key, std::move(body)});
  else if (request->body != body)
    *request = {playerId_, msgId, key, std::move(body)};
  send(*request);
}

void Outbox::removeAnswered(int msgId, const std::string& key) {
  std::erase_if(requests_, [&](const KeptRequest& other) {
    return other.playerId == playerId_ && other.msgId == msgId && other.key == key;
  });
}

void Outbox::handleLogin(int64_t playerId) {
  playerId_ = playerId;
  connectManager().isLoggedIn = true;
  for (KeptRequest& request : requests_) {
    request.isSent = false;
    if (request.playerId == playerId) send(request);
  }
}

void Outbox::send(KeptRequest& request) {
  if (request.isSent || !connectManager().isLoggedIn) return;
  connectManager().send(request.msgId, request.body);
  request.isSent = true;
}
