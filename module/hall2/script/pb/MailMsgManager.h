// Protocol module 5: the mailbox.
#pragma once

#include "module/public/script/pb/BaseMsg.h"

class MailMsgManager : public BaseMsg {
 public:
  MailMsgManager();
};
