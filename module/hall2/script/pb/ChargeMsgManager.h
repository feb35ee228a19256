// Protocol module 2: orders, receipts, and the message that goods are paid. The goods arrive only
// with that message, whatever the payment method.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class ChargeMsgManager : public BaseMsg {
 public:
  ChargeMsgManager();

 private:
  void charge_notify(const Value& notice);
};
