// Protocol module 7: what players say, and what everybody is told.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class ChatMsgManager : public BaseMsg {
 public:
  ChatMsgManager();
};
