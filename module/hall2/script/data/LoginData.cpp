#include "module/hall2/script/data/LoginData.h"

#include <algorithm>
#include <cctype>

#include "module/config/config.h"
#include "module/public/script/utils/SavedAccounts.h"
#include "module/sdk/util/VQInterface.h"

namespace {

constexpr const char* kAccounts = "newLoginAccount";
constexpr const char* kGuest = "newGuestLoginAccount";
constexpr size_t kMostStored = 10;

// The copy stays when the game is uninstalled, but the device's own key doesn't. So without a
// configured key there is no copy.
bool hasLastingKey() { return !config().services["STORE_KEY"].toText().empty(); }

std::string outsideCopy() { return vqInterface().call("getSdcardAccount").toText(); }

Value listOrNull(const Value& read) { return read.isList() ? read : Value(); }

// Moves the account to the end of the list, or adds it. A known account keeps its type.
void putLast(Value& list, Value account) {
  for (const Value& known : list)
    if (known["name_"] == account["name_"]) account.set("type_", known["type_"]);
  list = withoutAccount(list, account["name_"]);
  list.push(account);
}

}  // namespace

LoginData::LoginData()
    : accounts_(listOrNull(savedAccounts(kAccounts))), guest_(savedAccounts(kGuest)[0]) {
  if (accounts_.isNull() && hasLastingKey()) {
    accounts_ = listOrNull(openAccounts(outsideCopy()));
    if (accounts_) saveAccounts(kAccounts, accounts_);
  }
  if (accounts_.isNull()) accounts_ = Value::list();
}

Value LoginData::getLastRecord() const { return accounts_[accounts_.size() - 1]; }

void LoginData::saveLoginData(const std::string& type, const std::string& name,
                              const std::string& password) {
  if (name.empty()) return;
  const Value account{{"type_", type}, {"name_", name}, {"pwd_", password}};
  putLast(accounts_, account);
  Value newest = accounts_;
  while (newest.size() > kMostStored) newest.eraseAt(0);
  saveAccounts(kAccounts, newest);
  copyOutside(account);
}

// The copy also has the accounts of earlier installations. If it can't be read, it isn't changed.
void LoginData::copyOutside(const Value& account) const {
  if (!hasLastingKey()) return;
  const std::string copy = outsideCopy();
  Value known = copy.empty() ? savedAccounts(kAccounts) : listOrNull(openAccounts(copy));
  if (known.isNull()) return;
  const bool isKnown = std::ranges::any_of(known, [&](const Value& other) {
    return other["name_"] == account["name_"] && other["pwd_"] == account["pwd_"];
  });
  if (!isKnown) putLast(known, account);
  // Also if only the key has changed: the next installation doesn't have the old one.
  if (const std::string now = sealAccounts(known); now != copy)
    vqInterface().call("saveSdcardAccount", {{"text", now}});
}

Value LoginData::getThirdguestRecord(const std::string& band) const {
  return guest_["type_"] == band ? guest_ : Value();
}

void LoginData::saveGuestAccount(const std::string& band, const std::string& name,
                                 const std::string& password, bool bound,
                                 const std::string& guestAccount) {
  if (guest_["guestAccount_"] != guestAccount)
    guest_ = {
        {"type_", band}, {"name_", name}, {"pwd_", password}, {"guestAccount_", guestAccount}};
  guest_.set("bind_", int(bound));
  saveGuest();
}

void LoginData::GuestAccountBindSave(int64_t playerId) {
  const std::string name = "guest_" + std::to_string(playerId),
                    account = guest_["guestAccount_"].toText();
  const bool isOwn = account.starts_with(name) && !std::isdigit(account[name.size()]);
  if (!isOwn || guest_["bind_"] == 1) return;
  guest_.set("bind_", 1);
  saveGuest();
}

bool LoginData::isGusetBind(const std::string& band, const std::string& guestAccount) const {
  return guest_["type_"] == band && guest_["guestAccount_"] == guestAccount && guest_["bind_"] == 1;
}

void LoginData::saveGuest() const { saveAccounts(kGuest, Value::list({guest_})); }

Value LoginData::GetSysNotice() const {
  constexpr int kSystem = 1;
  Value notices = Value::list();
  for (Value notice : base["broadcastList"]) {
    notice.set("types", kSystem);
    notices.push(notice);
  }
  return notices;
}
