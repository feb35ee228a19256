// Which shops' goods and which tasks the stand-ins have told players of. A client that names others
// has mixed something up: a price for an id, the second for the third.
#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/core/Value.h"

class OfferedIds {
 public:
  void keep(std::string_view name, const Value& part);  // of what is sent

  // "shopId=77", "propType=3", or "" when the request names only what there is.
  std::string findUnknown(const Value& request) const;

 private:
  bool isKnown(std::string_view field, int64_t id) const;

  std::map<std::string_view, std::set<int64_t>> ids_;  // by what they are of: "shop", "task"
};
