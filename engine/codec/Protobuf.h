// Messages to the servers and from them, by the full name of their type
// ("com.vq.proto.LOGIN_REQC"). The types are read at run time from descriptor sets, as the protocol
// compiler writes them.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/codec/MessageType.h"

class Protobuf {
 public:
  using Zeros = MessageType::Zeros;

  // Where two sets name a type alike, the later one holds. False, with a logged error, for a file
  // that is no descriptor set.
  bool load(std::string_view file);
  bool add(const std::string& descriptorSet);

  bool knows(std::string_view type) const { return types_.contains(type); }

  // Nothing, with a logged error, for an unknown type, for a record that the type cannot hold and
  // for bytes that are no such message. A field that the type lacks is logged too, and left out.
  std::optional<std::string> encode(std::string_view type, const Value& record) const;
  std::optional<Value> decode(std::string_view type, std::string_view bytes,
                              Zeros zeros = Zeros::Said) const;

 private:
  const MessageType* find(std::string_view type) const;

  std::map<std::string, std::string, std::less<>> loaded_;  // the bytes of each file
  std::map<std::string, const MessageType*, std::less<>> types_;
  std::vector<std::shared_ptr<const MessageType>> all_;  // records may outlive a replaced type
};

Protobuf& protobuf();
