// Protocol module 10: tasks and their rewards. The sea tasks and those for newcomers belong to the
// fishing game, whose scene hears of them.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class TaskMsgManager : public BaseMsg {
 public:
  TaskMsgManager();

 private:
  int claimed_ = 0;  // the reply does not name the task
};
