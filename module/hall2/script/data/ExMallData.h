// The exchange mall, where players exchange coupons and other collected items for goods: what it
// offers, and what the player has exchanged.
#pragma once

#include "engine/core/Signal.h"
#include "engine/core/Value.h"

class ExMallData : public Object {
 public:
  Signal<> changed;

  void setshopMsg(const Value& reply);
  // Each is {exchangeId, award, consume, consumeType, remain, name, type, vipLimit,
  // dailyAlreadyExchangeCount, dailyExchangeCountLimit}. The award is {growId, value}. A limit of
  // -1 means no limit.
  const Value& getshopMsg() const { return goods_; }
  int64_t MaterMsg(int exchangeId) const;  // how many are left

  void setexChange(const Value& reply);  // after an exchange: what is left of these goods

  void setMaterRecord(const Value& history);
  const Value& getMaterRecord() const { return history_; }

  void resetData() { goods_ = history_ = {}; }

 private:
  Value goods_, history_;
};
