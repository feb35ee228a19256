// The accounts that logged in on this device, {type_, name_, pwd_} each. They are encrypted in the
// settings. The host application keeps a second copy, for the case that the game is installed
// again. The type is the way to log in: "GUEST", "VQ", "WX" or, with the account of a store, the
// store's band. That band is the `accountProvider`.
#pragma once

#include <string>

#include "engine/core/Value.h"

class LoginData {
 public:
  LoginData();

  const Value& getLoginData() const { return accounts_; }  // the one used last is at the end
  Value getLastRecord() const;                             // null if there is none
  void saveLoginData(const std::string& type, const std::string& name, const std::string& password);

  // The guest account of a store, {type_, name_, pwd_, bind_, guestAccount_}. A device has only
  // one. The server knows it by its guestAccount_. Once it is bound, the player logs in with the
  // store's account.
  Value getThirdguestRecord(const std::string& accountProvider) const;
  void saveGuestAccount(const std::string& accountProvider, const std::string& name,
                        const std::string& password, bool isBound, const std::string& guestAccount);
  void GuestAccountBindSave(int64_t playerId);  // it is bound now, if it is this player's
  bool isGusetBind(const std::string& accountProvider, const std::string& guestAccount) const;

  // Texts that the login screen downloads: the news, and the odds of the prize draws.
  std::string newsText, prizeOddsText;

  Value lastLoginReply;
  Value GetSysNotice() const;               // its notices, as chat messages
  void replaceNotice(const Value& notice);  // the one with the same index, if there is one

 private:
  void updateHostCopy(const Value& account) const;
  void saveGuest() const;

  Value accounts_, savedGuest_;
};
