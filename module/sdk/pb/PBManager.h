// Encodes and decodes messages, and finds the manager for each. A protocol module consists of a
// descriptor set, a table of message ids and its manager (a BaseMsg). The newest module comes
// first, so the open game takes precedence over the lobby.
#pragma once

#include <list>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/codec/MessageTable.h"
#include "module/sdk/Message.h"

class BaseMsg;

class PBManager {
 public:
  // Called by the constructor and the destructor of a manager.
  const MessageTable& addManager(std::string_view descriptorFile, BaseMsg& manager);
  void removeManager(const BaseMsg& manager);

  BaseMsg& managerOf(std::string_view request) const;  // throws if no module has this request

  // If the id is unknown, or the data doesn't match the message type, they log an error and return
  // nothing.
  std::optional<std::string> encode(int msgId, const Value& record);
  Value decode(int msgId, std::string_view body);

  void handle(const Message& message);
  // The time (steady clock) at which the request was sent whose reply is being handled. For a
  // message that isn't a reply, one second ago.
  double requestSentAt() const;
  void setRequestSentAt(double sentAt) { requestSentAt_ = sentAt; }

 private:
  struct Protocol {
    MessageTable table;
    BaseMsg& manager;
  };

  std::string nameOf(int msgId) const;

  std::list<Protocol> protocols_;       // the newest first
  double requestSentAt_ = 0;            // 0 if the message isn't a reply
  std::set<int> closedGameMessageIds_;  // ids of closed games, whose last messages may still arrive
};

PBManager& pbManager();
