// Protocol module 0: registration, login, heartbeat, identity.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class LoginMsgManager : public BaseMsg {
 public:
  LoginMsgManager();

 private:
  Value loginRequestFields(const Value& arguments, bool isRegistration) const;
  void handleLogin(const Value& reply);
  void startSession(const Value& reply);
  void handleBindingReward(const Value& reply);  // for binding the guest account

  // "login" or "register", whichever was sent last: the server answers both with the login reply.
  std::string lastLoginRequest_ = "login";
};
