// Protocol module 2: orders, receipts, and the notice that goods are paid. That notice alone brings
// the goods, however they were paid for.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class ChargeMsgManager : public BaseMsg {
 public:
  ChargeMsgManager();

 private:
  void charge_notify(const Value& notice);
};
