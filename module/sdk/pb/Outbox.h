// Keeps requests that must not get lost, such as the receipt of a purchase, which the store reports
// only once. Each request is kept until the server has replied, and sent again after each login of
// the same player.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

class Outbox {
 public:
  // Sends a request and keeps it. `key` identifies it among those with the same id, for example
  // by the number of the order. If it is already kept, it isn't sent twice, nor for another player:
  // stores may report a purchase again.
  void sendAndKeep(int msgId, const std::string& key, std::string body);
  void removeAnswered(int msgId, const std::string& key);
  void handleLogin(int64_t playerId);

 private:
  struct KeptRequest {
    int64_t playerId;  // 0 before the first login: it is then sent for each player until answered
    int msgId;
    std::string key, body;
    bool isSent = false;  // over the current connection
  };
  bool isForCurrentPlayer(const KeptRequest& request) const;
  void send(KeptRequest& request);

  std::vector<KeptRequest> requests_;
  int64_t playerId_ = 0;  // who logged in last; requests without a connection also belong to him
};

Outbox& outbox();
