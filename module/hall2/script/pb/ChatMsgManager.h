// Protocol module 7: chat messages and notices.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class ChatMsgManager : public BaseMsg {
 public:
  ChatMsgManager();
};
