// What the special zones of the fishing game keep while the player is elsewhere: the records of
// their replies, by name.
#pragma once

#include <string_view>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ZoneData : public Object {
 public:
  Signal<> changed;

  // A reply without the record leaves the one that is known:
  //   data().zones.set("demonCaveCostInfo", reply["demonCaveCostInfo"]);
  void set(std::string_view name, const Value& record);
  const Value& get(std::string_view name) const { return records_[name]; }  // null before

  void resetData() { records_ = Value::record(); }

 private:
  Value records_ = Value::record();
};
