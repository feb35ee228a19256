// The protocol modules in use. Each brings a descriptor set, a table of message ids and its
// manager; the one that came last is asked first, so a game in play goes before the lobby.
#pragma once

#include <list>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "engine/codec/MessageTable.h"
#include "module/sdk/message/Message.h"

class BaseMsg;

class PBManager {
 public:
  // A manager joins when it is made and leaves when it ends.
  const MessageTable& join(std::string_view descriptorFile, BaseMsg& manager);
  void leave(const BaseMsg& manager);

  BaseMsg& managerOf(std::string_view request) const;  // throws when no module has it

  // Nothing, with a logged error, for an id that no table knows or a record or body that does not
  // fit.
  std::optional<std::string> encode(int msgId, const Value& record);
  Value decode(int msgId, std::string_view body);

  void handle(const Message& message);
  // When the request went out that is being answered, by the steady clock. News that nobody asked
  // for count as asked for a moment ago.
  double askedAt() const;
  void answers(double askedAt) { askedAt_ = askedAt; }

 private:
  struct Channel {
    MessageTable table;
    BaseMsg& manager;
  };

  std::string nameOf(int msgId) const;

  std::list<Channel> channels_;  // the newest first
  double askedAt_ = 0;           // 0: nobody has
  std::set<int> past_;           // of modules that have left: some were still on their way
};

PBManager& pbManager();
