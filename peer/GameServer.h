// A stand-in for the game server. Most requests are answered from files: answers/heart.json holds
// the replies to "heart" by their names, so a new request takes one new file. A few need a rule.
//   { "HEART_ACKC": { "systemTime": "$now", "online": 1288 } }
// "$now" is the time and "$now+60" a minute later, "$zoneId" what the request said under that name,
// or a fact; "@GOLD" is the grow id of that name. An answer can leave facts behind, so that a gift
// is only given once:
//   { "PLAYER_SIGN_GET_ACKC": { "result": true }, "then": { "isSign": true } }
#pragma once

#include <functional>
#include <list>
#include <map>
#include <string>

#include "engine/codec/MessageTable.h"
#include "engine/codec/Protobuf.h"
#include "engine/core/Value.h"
#include "engine/net/Frames.h"
#include "peer/net/TcpServer.h"

class GameServer {
 public:
  explicit GameServer(std::string answersFolder, int port = 0);

  int port() const { return port_; }
  void poll();

  // Sees the request and the replies of the file, and answers what is to be sent.
  using Rule = std::function<Value(const Value& request, Value replies)>;
  std::map<std::string, Rule, std::less<>> rules;
  Value answersTo(const std::string& request) const;  // what its file says, for a rule of another

  void push(std::string_view message, const Value& record);  // to everybody who is connected
  void sendRaw(std::string_view bytes);                      // the same, whatever the bytes are
  void goDown();                                             // nobody gets through any more
  void comeUp();
  bool silent = false;  // stays connected and says nothing

  std::map<std::string, int, std::less<>> asked;  // how often, by request
  Value lastRequest;
  Value facts = Value::record();

 private:
  void answer(int client, int id, std::string_view body);
  void send(int client, std::string_view message, const Value& record);

  const std::string answers_;
  Protobuf types_;
  std::list<MessageTable> tables_;
  std::unique_ptr<TcpServer> server_;  // none while it is down
  int port_;
  std::map<int, FrameReader> clients_;
};
