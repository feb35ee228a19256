// Data of the fishing game's special zones that is kept when the player leaves them: records from
// the server's replies, by name.
#pragma once

#include <string_view>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ZoneData : public Object {
 public:
  Signal<> changed;

  // If the reply doesn't have the record, the known one stays:
  //   data().zoneRecords.set("demonCaveCostInfo", reply["demonCaveCostInfo"]);
  void set(std::string_view name, const Value& record);
  const Value& get(std::string_view name) const { return records_[name]; }  // or null

  void resetData() { records_ = Value::record(); }

 private:
  Value records_ = Value::record();
};
