// All messages of the program by name, from records to frames and back, for whoever plays the other
// end of the line.
#pragma once

#include <list>
#include <string>
#include <string_view>

#include "engine/codec/MessageTable.h"
#include "engine/codec/Protobuf.h"

class Messages {
 public:
  Messages();

  bool has(std::string_view name) const;  // LOGIN_REQC
  // Nothing, with a logged error, for an unknown message or a record that does not fit.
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
