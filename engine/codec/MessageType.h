// Encodes and decodes one type of message (protobuf).
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Schema.h"
#include "engine/core/Value.h"

class MessageType : public Schema {
 public:
  enum class Kind : uint8_t {  // numbered as in descriptor sets
    Double = 1,
    Float,
    Int64,
    Uint64,
    Int32,
    Fixed64,
    Fixed32,
    Bool,
    Text,
    Group,
    Message,
    Bytes,
    Uint32,
    Enum,
    Sfixed32,
    Sfixed64,
    Sint32,
    Sint64,
  };
  // How the sender treats a number that is 0 or a bool that is false. Sent: it sends them, so a
  // missing field stays missing. Omitted: it omits them, so a missing field is decoded as 0, unless
  // the field has presence.
  enum class ZeroFields { Sent, Omitted };
  struct FieldInfo {
    uint32_t number = 0;
    Kind kind = Kind::Int64;
    bool isRepeated = false, isPacked = false;
    bool hasPresence = false;                  // a missing field is different from 0
    const MessageType* messageType = nullptr;  // the type, if the field contains a message
    std::string_view name;                     // from internedFieldName()
  };

  explicit MessageType(std::string name) : name_(std::move(name)) {}
  void setFields(std::vector<FieldInfo> fields);

  const std::string& name() const override { return name_; }
  bool has(std::string_view field) const override { return findField(field) != nullptr; }

  // Returns null if the bytes aren't a valid message. Skips fields that the type doesn't have, or
  // has with another type, and logs them the first time.
  Value decode(std::string_view bytes, ZeroFields zeroFieldMode = ZeroFields::Sent,
               int depth = 0) const;
  // Appends the record's bytes. Skips fields that the type doesn't have, and logs an error. Throws
  // if a value doesn't fit its field.
  void encode(const Value& record, std::string& bytes) const;

 private:
  const FieldInfo* findField(std::string_view name) const;
  const FieldInfo* findField(uint32_t number) const;
  void logUnexpectedField(uint32_t number, const FieldInfo* info) const;

  std::string name_;
  std::vector<FieldInfo> fields_;  // sorted by number
  mutable std::set<uint32_t> loggedFieldNumbers_;
};
