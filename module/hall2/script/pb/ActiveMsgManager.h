// Protocol module 9: the activities.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class ActiveMsgManager : public BaseMsg {
 public:
  ActiveMsgManager();
};
