// Requests that must not get lost, since they carry what a store or the player's device says only
// once: a receipt, a purchase, an account of the store. Each stays here until the server has
// answered it, and goes out again after every login of the player whom it belongs to.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

class Outbox {
 public:
  // What it is about tells requests of one kind apart: the same order is kept once.
  void put(int msgId, const std::string& about, std::string body);
  void answered(int msgId, const std::string& about);
  void loggedIn(int64_t playerId);

 private:
  struct Letter {
    int64_t playerId;
    int msgId;
    std::string about, body;
    bool sent = false;  // on this line
  };
  void send(Letter& letter);

  std::vector<Letter> letters_;
  int64_t playerId_ = 0;  // who came in last; what arrives while the line is down is this player's
};

Outbox& outbox();
