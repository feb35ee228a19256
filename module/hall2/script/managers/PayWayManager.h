// How a purchase for money is paid. The server offers pay ways for the goods; of those that this
// program knows, a single one is taken at once and several are given to the player to choose from.
// What is paid comes back as the server's notice.
#pragma once

#include <functional>

#include "engine/core/Object.h"
#include "engine/core/Value.h"

class PayWayManager : public Object {
 public:
  void initConfig(int shopId, const Value& happyPurchase);  // a newer purchase replaces the older
  void MsgData(const Value& reply);  // the server's offer; one for other goods is dropped
  // In one of the order's ways, from 1; "done" hears of the end from those that tell it.
  void pay(int way, const Value& order, const Object* owner = nullptr,
           std::function<void()> done = {});

 private:
  struct Payment : Object {};

  void warn();

  Value order_;           // {shopId}, null while nothing is being bought
  Ref<Payment> payment_;  // begun, and neither paid nor forgotten
};

PayWayManager& payWayManager();
