// What the relief centre offers, and how soon. The daily relief fund for a player who is broke is
// another thing: the welfare store counts it.
#pragma once

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ReliefAllData : public Object {
 public:
  Signal<> changed;

  void setRelief(const Value& reply) {
    relief_ = reply;
    changed();
  }
  const Value& getRelief() const { return relief_; }
  int64_t getTime() const { return relief_["second"].toInt(); }  // until the next one can be had

  void resetData() { relief_ = {}; }

 private:
  Value relief_;
};
