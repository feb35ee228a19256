// What the relief centre offers, and when. The daily relief fund for players without gold is
// something else: see WelfareData.h.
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
  int64_t getTime() const { return relief_["second"].toInt(); }  // seconds until the next offer

  void resetData() { relief_ = {}; }

 private:
  Value relief_;
};
