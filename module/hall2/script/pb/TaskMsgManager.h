// Protocol module 10: tasks and their rewards. Tasks of the sea and of newcomers are shown by the
// fishing game, so it gets these messages too.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class TaskMsgManager : public BaseMsg {
 public:
  TaskMsgManager();

 private:
  int claimedTaskId_ = 0;  // of the last claim request, since the reply doesn't name it
};
