// The protocol modules in use. Each brings a descriptor set, a table of message ids and somebody
// who handles its replies; the one that came last is asked first, so a game in play goes before the
// lobby.
#pragma once

#include <list>
#include <optional>
#include <string>
#include <string_view>

#include "engine/codec/MessageTable.h"
#include "module/sdk/message/Message.h"

class MsgController {
 public:
  virtual ~MsgController() = default;
  // Answers whether it knows such a message.
  virtual bool handle(const Message& message) = 0;
};

class PBManager {
 public:
  struct Channel {
    int gameId;  // the id it is removed by
    MessageTable table;
    MsgController& controller;
  };

  const Channel& create(int gameId, std::string_view descriptorFile, MsgController& controller);
  bool removePBMsg(int gameId);

  // Nothing, with a logged error, for an id that no table knows or a record or body that does not
  // fit.
  std::optional<std::string> encode(int msgId, const Value& record);
  Value decode(int msgId, std::string_view body);

  void handle(const Message& message);

 private:
  std::string nameOf(int msgId) const;

  std::list<Channel> channels_;  // the newest first
};

PBManager& pbManager();
