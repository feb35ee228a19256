// The exchange mall, where coupons and other things that were collected are traded for goods: what
// it offers, and what the player took before.
#pragma once

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ExMallData : public Object {
 public:
  Signal<> changed;

  void setshopMsg(const Value& reply);
  // {exchangeId, award, consume, consumeType, remain, name, type, vipLimit,
  // dailyAlreadyExchangeCount, dailyExchangeCountLimit} each; the award is {growId, value}, and a
  // limit of -1 is none.
  const Value& getshopMsg() const { return goods_; }
  int64_t MaterMsg(int exchangeId) const;  // how many are left

  void setexChange(const Value& reply);  // something was taken: what is left of it

  void setMaterRecord(const Value& history);
  const Value& getMaterRecord() const { return history_; }

  void resetData() { goods_ = history_ = {}; }

 private:
  Value goods_, history_;
};
