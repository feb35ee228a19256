// The part of a message type that a Value needs to check names of fields. MessageType implements
// it.
#pragma once

#include <string>
#include <string_view>

class Schema {
 public:
  virtual ~Schema() = default;
  virtual const std::string& name() const = 0;
  virtual bool has(std::string_view field) const = 0;
};
