/*
 * Keeps unanswered requests in one list and marks each one that was sent. A mark counts only for
 * the current connection, so handleLogin() clears them all and sends again what the player may
 * send. Before a login, send() does nothing and the request just waits.
 */
#include "module/sdk/pb/Outbox.h"

#include <algorithm>

#include "module/sdk/pb/ConnectManager.h"

void Outbox::sendAndKeep(int msgId, const std::string& key, std::string body) {
  // With an empty key, the requests of different players are kept apart.
  auto request = std::ranges::find_if(requests_, [&](const KeptRequest& other) {
    return other.msgId == msgId && other.key == key &&
           (!key.empty() || other.playerId == playerId_);
  });
  // A changed body replaces the old one and counts as unsent, but the request stays with its first
  // player.
  if (request == requests_.end())
    request = requests_.insert(request, {playerId_, msgId, key, std::move(body)});
  else if (request->body != body)
    *request = {request->playerId, msgId, key, std::move(body)};
  send(*request);
}

void Outbox::removeAnswered(int msgId, const std::string& key) {
  std::erase_if(requests_, [&](const KeptRequest& other) {
    return other.msgId == msgId && other.key == key && isForCurrentPlayer(other);
  });
}

void Outbox::handleLogin(int64_t playerId) {
  playerId_ = playerId;
  connectManager().isLoggedIn = true;
  for (KeptRequest& request : requests_) {
    request.isSent = false;
    send(request);
  }
}

bool Outbox::isForCurrentPlayer(const KeptRequest& request) const {
  return !request.playerId || request.playerId == playerId_;
}

void Outbox::send(KeptRequest& request) {
  if (request.isSent || !isForCurrentPlayer(request) || !connectManager().isLoggedIn) return;
  connectManager().send(request.msgId, request.body);
  request.isSent = true;
}
