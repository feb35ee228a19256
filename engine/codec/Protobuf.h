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
  using ZeroFields = MessageType::ZeroFields;

  // Add the types of a descriptor set. They replace older ones with the same name. If it isn't a
  // descriptor set, both return false, and loadTypes() logs an error.
  bool loadTypes(std::string_view file);
  bool addTypes(const std::string& descriptorBytes);

  bool knows(std::string_view typeName) const { return typeByName_.contains(typeName); }

  // These return nothing and log an error if the type is unknown, if it can't store the record, or
  // if the bytes aren't a valid message. A field that the type doesn't have is skipped and logged.
  // `zeroFieldMode` says whether the sender includes numbers that are 0, see
  // MessageType::ZeroFields. If it omits them, a missing number is decoded as 0.
  std::optional<std::string> encode(std::string_view typeName, const Value& record) const;
  std::optional<Value> decode(std::string_view typeName, std::string_view bytes,
                              ZeroFields zeroFieldMode = ZeroFields::Sent) const;

 private:
  const MessageType* find(std::string_view typeName) const;

  std::map<std::string, std::string, std::less<>> loadedBytesByFile_;
  std::map<std::string, const MessageType*, std::less<>> typeByName_;
  // Records may outlive a replaced type.
  std::vector<std::shared_ptr<const MessageType>> ownedTypes_;
};

Protobuf& protobuf();
