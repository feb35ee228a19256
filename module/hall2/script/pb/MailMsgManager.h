// Protocol module 5: the mailbox.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class MailMsgManager : public BaseMsg {
 public:
  MailMsgManager();
};
