// Protocol module 6: the lobby's everyday features and events. Most replies need no handler here:
// the screen that sent the request handles them.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class HallMsgManager : public BaseMsg {
 public:
  HallMsgManager();

 private:
  void days();
  void profile();
  void shops();
  void events();

  void update_info(const Value& message) const;
  void newDay(const Value& message) const;

  std::string day_;  // the date of the last login
};
