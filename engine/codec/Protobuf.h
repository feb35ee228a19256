// Encodes and decodes the messages of the servers (protobuf). A type has its full name, such as
// "com.vq.proto.LOGIN_REQC". Types are loaded at run time from descriptor sets, which the protobuf
// compiler creates.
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

  // Add the types of a descriptor set. They replace older ones with the same name. If it isn't a
  // descriptor set, both return false, and load() logs an error.
  bool load(std::string_view file);
  bool add(const std::string& descriptorSet);

  bool knows(std::string_view type) const { return types_.contains(type); }

  // These return nothing and log an error if the type is unknown, if it can't store the record, or
  // if the bytes aren't a valid message. A field that the type doesn't have is skipped and logged.
  // `zeros` says whether the sender includes numbers that are 0, see MessageType::Zeros. If it
  // omits them, a missing number is decoded as 0.
  std::optional<std::string> encode(std::string_view type, const Value& record) const;
  std::optional<Value> decode(std::string_view type, std::string_view bytes,
                              Zeros zeros = Zeros::Sent) const;

 private:
  const MessageType* find(std::string_view type) const;

  std::map<std::string, std::string, std::less<>> loaded_;  // the bytes of each file
  std::map<std::string, const MessageType*, std::less<>> types_;
  std::vector<std::shared_ptr<const MessageType>> allTypes_;  // records may outlive a replaced type
};

Protobuf& protobuf();
