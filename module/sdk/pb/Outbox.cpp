#include "module/sdk/pb/Outbox.h"

#include <algorithm>

#include "module/sdk/pb/ConnectManager.h"

void Outbox::sendAndKeep(int msgId, const std::string& key, std::string body, int64_t playerId) {
  if (!playerId) playerId = playerId_;
  auto request = std::ranges::find_if(requests_, [&](const KeptRequest& other) {
    return other.msgId == msgId && other.key == key && (!key.empty() || other.playerId == playerId);
  });
  if (request == requests_.end())
    request = requests_.insert(request, {playerId, msgId, key, std::move(body)});
  else if (request->body != body)
    *request = {request->playerId, msgId, key, std::move(body)};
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
    if (!request.playerId) request.playerId = playerId;
    send(request);
  }
}

void Outbox::send(KeptRequest& request) {
  if (request.isSent || request.playerId != playerId_ || !connectManager().isLoggedIn) return;
  connectManager().send(request.msgId, request.body);
  request.isSent = true;
}
