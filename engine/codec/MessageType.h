// One type of message: turns its bytes into a record and back.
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
  // Many programs leave out whatever is 0, false or "". A number that one leaves out is 0,
  // unless the type can tell it from "not said"; from others it stays absent.
  enum class Zeros { Said, Unsaid };
  struct FieldInfo {
    uint32_t number = 0;
    Kind kind = Kind::Int64;
    bool repeated = false, packed = false;
    bool hasPresence = false;              // and then says nothing
    const MessageType* message = nullptr;  // of a field that holds one
    std::string_view name;                 // from fieldName()
  };

  explicit MessageType(std::string name) : name_(std::move(name)) {}
  void setParts(std::vector<FieldInfo> parts);

  const std::string& name() const override { return name_; }
  bool has(std::string_view field) const override { return find(field) != nullptr; }

  // Null for bytes that are no such message. A field that the type lacks, or has as something else,
  // is left out, and logged the first time.
  Value decode(std::string_view bytes, Zeros zeros = Zeros::Said, int depth = 0) const;
  // Appends the record's bytes. A field that the type lacks is a logged error and left out; a value
  // that its field cannot hold throws.
  void encode(const Value& record, std::string& bytes) const;

 private:
  const FieldInfo* find(std::string_view name) const;
  const FieldInfo* find(uint32_t number) const;
  void leftOut(uint32_t number, const FieldInfo* part) const;

  std::string name_;
  std::vector<FieldInfo> parts_;  // by number
  mutable std::set<uint32_t> leftOut_;
};
