// Protocol module 0: registration, login, heartbeat, identity.
#pragma once

#include "module/sdk/pb/BaseMsg.h"

class LoginMsgManager : public BaseMsg {
 public:
  LoginMsgManager();

 private:
  Value loginRecord(const Value& arguments, bool isRegistration) const;
  void handleLogin(const Value& reply);
  void startSession(const Value& reply);
  void handleBindingReward(const Value& reply);  // for binding the guest account

  // The server also answers a registration with the login reply. This is the last request of the
  // two.
  std::string loginRequest_ = "login";
};
