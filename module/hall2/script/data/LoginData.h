// The accounts that logged in on this device, {type_, name_, pwd_} each, enciphered in the settings
// and in a copy outside of them that the host keeps for a fresh installation. The type is the way
// to log in: "GUEST", "VQ", "WX" or the band of a store.
#pragma once

#include <string>

#include "engine/core/Value.h"

class LoginData {
 public:
  LoginData();

  const Value& getLoginData() const { return accounts_; }  // the one used last is the last one
  Value getLastRecord() const;                             // null when there is none
  void saveLoginData(const std::string& type, const std::string& name, const std::string& password);

  // A store's guest, {type_, name_, pwd_, bind_, guestAccount_}: one a device. Once it is bound,
  // the player logs in with the store's account.
  Value getThirdguestRecord(const std::string& band) const;
  void saveGuestAccount(const std::string& band, const std::string& name,
                        const std::string& password, bool bound, const std::string& guestAccount);
  void GuestAccountBindSave(int64_t playerId);
  bool isGusetBind(const std::string& band, const std::string& guestAccount) const;

  // Texts that the login screen fetches: what is new, and the odds of the draws.
  std::string notice, probability;

  Value base;                  // the last login reply
  Value GetSysNotice() const;  // its notices, as messages of the chat

 private:
  void copyOutside(const Value& account) const;
  void saveGuest() const;

  Value accounts_, guest_;
};
