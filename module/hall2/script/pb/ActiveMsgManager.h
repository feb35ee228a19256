// Protocol module 9: the activities.
#pragma once

#include "module/public/script/pb/BaseMsg.h"

class ActiveMsgManager : public BaseMsg {
 public:
  ActiveMsgManager();
};
