// The accounts that logged in on this device, {type_, name_, pwd_} each. They are encrypted in the
// settings. The host application keeps a second copy, for the case that the game is installed
// again. The type is the way to log in: "GUEST", "VQ", "WX" or the band of a store.
#pragma once

#include <string>

#include "engine/core/Value.h"

class LoginData {
 public:
  LoginData();

  const Value& getLoginData() const { return accounts_; }  // the last one was used last
  Value getLastRecord() const;                             // null if there is none
  void saveLoginData(const std::string& type, const std::string& name, const std::string& password);

  // The guest account of a store, {type_, name_, pwd_, bind_, guestAccount_}. A device has only
  // one. Once it is bound, the player logs in with the store's account.
  Value getThirdguestRecord(const std::string& band) const;
  void saveGuestAccount(const std::string& band, const std::string& name,
                        const std::string& password, bool isBound, const std::string& guestAccount);
  void GuestAccountBindSave(int64_t playerId);
  bool isGusetBind(const std::string& band, const std::string& guestAccount) const;

  // Texts that the login screen downloads: the news, and the odds of the prize draws.
  std::string notice, probability;

  Value lastReply;             // the last login reply
  Value GetSysNotice() const;  // its notices, as chat messages

 private:
  void updateHostCopy(const Value& account) const;
  void saveGuest() const;

  Value accounts_, guest_;
};
