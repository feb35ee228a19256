// Protocol module 0: registration, login, heartbeat, identity.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class LoginMsgManager : public BaseMsg {
 public:
  LoginMsgManager();

 private:
  Value loginRecord(const Value& given, bool isRegister) const;
  void login(const Value& reply);
  void welcome(const Value& reply);
  void awarded(const Value& reply);  // for tying the guest to an account

  // Registration has no reply of its own: the login reply answers whichever was asked last.
  std::string asked_ = "login";
};
