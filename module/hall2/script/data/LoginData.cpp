#include "module/hall2/script/data/LoginData.h"

#include <algorithm>
#include <cctype>

#include "module/config/config.h"
#include "module/public/script/utils/SavedAccounts.h"
#include "module/sdk/util/VQInterface.h"

namespace {

constexpr const char* kAccountsSetting = "newLoginAccount";
constexpr const char* kGuestSetting = "newGuestLoginAccount";
constexpr size_t kMaxSavedAccounts = 10;

// The host application's copy of the accounts stays when the game is uninstalled, but the device's
// own key doesn't. So without a configured key there is no copy.
bool hasConfiguredKey() { return !config().externalServices["STORE_KEY"].toText().empty(); }

std::string hostCopy() { return vqInterface().call("getSdcardAccount").toText(); }

Value listOrNull(const Value& value) { return value.isList() ? value : Value(); }

// Moves the account to the end of the list, or adds it. A known account keeps its type.
void moveToEnd(Value& accounts, Value account) {
  for (const Value& savedAccount : accounts)
    if (savedAccount["name_"] == account["name_"]) account.set("type_", savedAccount["type_"]);
  accounts = withoutAccount(accounts, account["name_"]);
  accounts.push(account);
}

}  // namespace

LoginData::LoginData()
    : accounts_(listOrNull(savedAccounts(kAccountsSetting))),
      savedGuest_(savedAccounts(kGuestSetting)[0]) {
  if (accounts_.isNull() && hasConfiguredKey()) {
    accounts_ = listOrNull(decryptAccounts(hostCopy()));
    if (accounts_) saveAccounts(kAccountsSetting, accounts_);
  }
  if (accounts_.isNull()) accounts_ = Value::list();
}

Value LoginData::getLastRecord() const { return accounts_[accounts_.size() - 1]; }

void LoginData::saveLoginData(const std::string& type, const std::string& name,
                              const std::string& password) {
  if (name.empty()) return;
  const Value account{{"type_", type}, {"name_", name}, {"pwd_", password}};
  moveToEnd(accounts_, account);
  Value newestAccounts = accounts_;
  while (newestAccounts.size() > kMaxSavedAccounts) newestAccounts.eraseAt(0);
  saveAccounts(kAccountsSetting, newestAccounts);
  updateHostCopy(account);
}

// The copy also has the accounts of earlier installations. If it can't be read, it isn't changed.
void LoginData::updateHostCopy(const Value& account) const {
  if (!hasConfiguredKey()) return;
  const std::string oldCopy = hostCopy();
  Value copiedAccounts =
      oldCopy.empty() ? savedAccounts(kAccountsSetting) : listOrNull(decryptAccounts(oldCopy));
  if (copiedAccounts.isNull()) return;
  const bool isCopied = std::ranges::any_of(copiedAccounts, [&](const Value& copiedAccount) {
    return copiedAccount["name_"] == account["name_"] && copiedAccount["pwd_"] == account["pwd_"];
  });
  if (!isCopied) moveToEnd(copiedAccounts, account);
  // Also if only the key has changed: the next installation doesn't have the old one.
  if (const std::string newCopy = encryptAccounts(copiedAccounts); newCopy != oldCopy)
    vqInterface().call("saveSdcardAccount", {{"text", newCopy}});
}

Value LoginData::getThirdguestRecord(const std::string& accountProvider) const {
  return savedGuest_["type_"] == accountProvider ? savedGuest_ : Value();
}

void LoginData::saveGuestAccount(const std::string& accountProvider, const std::string& name,
                                 const std::string& password, bool isBound,
                                 const std::string& guestAccount) {
  if (savedGuest_["guestAccount_"] != guestAccount)
    savedGuest_ = {{"type_", accountProvider},
                   {"name_", name},
                   {"pwd_", password},
                   {"guestAccount_", guestAccount}};
  savedGuest_.set("bind_", int(isBound));
  saveGuest();
}

void LoginData::GuestAccountBindSave(int64_t playerId) {
  const std::string guestName = "guest_" + std::to_string(playerId),
                    guestAccount = savedGuest_["guestAccount_"].toText();
  const bool belongsToPlayer =
      guestAccount.starts_with(guestName) && !std::isdigit(guestAccount[guestName.size()]);
  if (!belongsToPlayer || savedGuest_["bind_"] == 1) return;
  savedGuest_.set("bind_", 1);
  saveGuest();
}

bool LoginData::isGusetBind(const std::string& accountProvider,
                            const std::string& guestAccount) const {
  return savedGuest_["type_"] == accountProvider && savedGuest_["guestAccount_"] == guestAccount &&
         savedGuest_["bind_"] == 1;
}

void LoginData::saveGuest() const { saveAccounts(kGuestSetting, Value::list({savedGuest_})); }

Value LoginData::GetSysNotice() const {
  constexpr int kSystemType = 1;
  Value notices = Value::list();
  for (Value message : lastLoginReply["broadcastList"]) {
    message.set("types", kSystemType);
    notices.push(message);
  }
  return notices;
}

void LoginData::replaceNotice(const Value& notice) {
  const int64_t index = notice["index"].toInt();  // 0 if it has none
  for (size_t i = 0; index && i < lastLoginReply["broadcastList"].size(); ++i)
    if (lastLoginReply["broadcastList"][i]["index"] == index)
      lastLoginReply.at("broadcastList").at(i) = notice;
}
