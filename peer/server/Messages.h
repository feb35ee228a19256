// Encodes and decodes all messages of the program, by name. For the test servers.
#pragma once

#include <list>
#include <string>
#include <string_view>

#include "engine/codec/MessageTable.h"
#include "engine/codec/Protobuf.h"

class Messages {
 public:
  Messages();

  bool has(std::string_view name) const;  // a name such as "LOGIN_REQC"
  // Returns the bytes to send. If the message is unknown, or the record doesn't match its type,
  // logs an error and returns "".
  std::string pack(std::string_view name, const Value& record) const;

  struct Message {
    std::string name;
    Value record;
  };
  Message unpack(int id, std::string_view body) const;

 private:
  Protobuf types_;
  std::list<MessageTable> tables_;
};
