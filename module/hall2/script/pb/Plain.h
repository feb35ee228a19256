// A reply as a record that answers to every name. Stores take over what several kinds of replies
// tell, and not each of them knows all of it.
#pragma once

#include "engine/core/Value.h"

inline Value plain(const Value& reply) {
  Value record = Value::record();
  record.merge(reply);
  return record;
}
