// Protocol module 3, what players own: every change that the server makes to it outside a login
// comes here. A room also hears what the others in it have.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class EcaMsgManager : public BaseMsg {
 public:
  EcaMsgManager();

 private:
  void push_update_grow(Value push) const;
  void get_relief_fund(const Value& reply) const;
  void push_vip_info(const Value& push) const;
};
