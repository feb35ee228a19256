// How a purchase for money is paid. The server offers pay ways for the goods; of those that this
// program knows, a single one is taken at once and several are given to the player to choose from.
// What is paid comes back as the server's notice.
#pragma once

#include "engine/core/Object.h"
#include "engine/core/Value.h"

class PayWayManager : public Object {
 public:
  void initConfig(int shopId, const Value& happyPurchase);  // a newer purchase replaces the older
  void MsgData(const Value& reply);  // the server's offer; one for other goods is dropped

 private:
  Value order_;  // {shopId}, null while nothing is being bought
};

PayWayManager& payWayManager();
