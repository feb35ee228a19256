// Protocol module 3: what players own. The server sends all changes here, except at a login. In a
// room they can also be about the other players.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class EcaMsgManager : public BaseMsg {
 public:
  EcaMsgManager();

 private:
  void push_update_grow(Value notice) const;
  void get_relief_fund(const Value& reply) const;
  void push_vip_info(const Value& notice) const;
};
