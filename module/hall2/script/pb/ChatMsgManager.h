// Protocol module 7: what players say, and what everybody is told.
#pragma once

#include "module/public/script/pb/BaseMsg.h"

class ChatMsgManager : public BaseMsg {
 public:
  ChatMsgManager();
};
