// Remembers the ids of goods and tasks that the test servers have sent. If a client requests
// another id, it has a fault: it may have sent a price instead of an id, or the id of another row.
#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/core/Value.h"

class OfferedIds {
 public:
  // Call this for each sent message, with its name as the path.
  void addFrom(std::string_view path, const Value& content);

  // Returns the first unknown id in a request, such as "shopId=77" or "propType=3". "" if all are
  // known. Also finds a number of draws that is too high: "times=20000".
  std::string findUnknownId(const Value& request) const;

 private:
  bool isAllowed(std::string_view field, int64_t value) const;

  std::map<std::string_view, std::set<int64_t>> ids_;  // by kind: "shop", "task"
};
