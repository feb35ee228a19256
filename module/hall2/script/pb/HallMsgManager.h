// Protocol module 6: the lobby's everyday features and events. Most replies need no handler here:
// the screen that sent the request handles them.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class HallMsgManager : public BaseMsg {
 public:
  HallMsgManager();

 private:
  void addDailyHandlers();
  void addProfileHandlers();
  void addShopHandlers();
  void addEventHandlers();

  void requestChangedData(const Value& changes) const;
  void startNewDay(const Value& changes) const;

  std::string lastLoginDay_;
};
