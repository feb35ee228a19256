#include "module/sdk/pb/Outbox.h"

#include <algorithm>

#include "module/sdk/network/ConnectManager.h"

void Outbox::put(int msgId, const std::string& about, std::string body) {
  auto letter = std::ranges::find_if(letters_, [&](const KeptRequest& kept) {
    return kept.playerId == playerId_ && kept.msgId == msgId && kept.about == about;
  });
  if (letter == letters_.end())
    letter = letters_.insert(letter, {playerId_, msgId, about, std::move(body)});
  else if (letter->body != body)
    *letter = {playerId_, msgId, about, std::move(body)};
  send(*letter);
}

void Outbox::answered(int msgId, const std::string& about) {
  std::erase_if(letters_, [&](const KeptRequest& kept) {
    return kept.playerId == playerId_ && kept.msgId == msgId && kept.about == about;
  });
}

void Outbox::loggedIn(int64_t playerId) {
  playerId_ = playerId;
  connectManager().isLoggedIn = true;
  for (KeptRequest& letter : letters_) {
    letter.sent = false;
    if (letter.playerId == playerId) send(letter);
  }
}

void Outbox::send(KeptRequest& letter) {
  if (letter.sent || !connectManager().isLoggedIn) return;
  connectManager().send(letter.msgId, letter.body);
  letter.sent = true;
}
