// What the special zones of the fishing game keep while the player is elsewhere: the records of
// their replies by name, and in the NvWa zone the wishes and the power of the five spirits.
#pragma once

#include <string_view>

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ZoneData : public Object {
 public:
  Signal<> changed;

  // A reply without the record leaves the one that is known:
  //   data().zones.keep("demonCaveCostInfo", reply["demonCaveCostInfo"]);
  void keep(std::string_view name, const Value& record);
  const Value& get(std::string_view name) const { return records_[name]; }  // null before

  // --- NvWa: tasks that bring wish coins, and stages that enough coins open ---
  void setNWMHTQFLInfoMsg(const Value& reply);
  void changeNWMHTQFLTaskInfo(const Value& reply);  // something was claimed
  const Value& getNWMHTQFLInfoMsg() const { return wishes_; }
  bool hasWishTask() const;   // a task can be claimed
  bool hasWishStage() const;  // a stage can

  // The player has what a claim of the spirits' power takes, the record "spiritPower".
  bool checkWuLingZhiLiCanGetAward() const;

  void resetData() {
    records_ = Value::record();
    wishes_ = {};
  }

 private:
  Value records_ = Value::record(), wishes_;
};
