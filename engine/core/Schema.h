// The type of a message, as far as a record needs to know it. Protobuf makes them.
#pragma once

#include <string>
#include <string_view>

class Schema {
 public:
  virtual ~Schema() = default;
  virtual const std::string& name() const = 0;
  virtual bool has(std::string_view field) const = 0;
};
