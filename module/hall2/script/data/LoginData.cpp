#include "module/hall2/script/data/LoginData.h"

#include "engine/core/Text.h"
#include "engine/file/Json.h"
#include "engine/file/UserDefault.h"
#include "module/config/config.h"
#include "module/public/script/utils/Secret.h"
#include "module/sdk/util/VQInterface.h"

namespace {

constexpr const char* kAccounts = "newLoginAccount";
constexpr const char* kGuest = "newGuestLoginAccount";
constexpr size_t kMostStored = 10;

// Null for what cannot be deciphered or is no list.
Value opened(const std::string& text) {
  const std::string plain = decrypt(text);
  const Value list = plain.empty() ? Value() : parseJson(plain, "the saved accounts");
  return list.isList() ? list : Value();
}

std::string sealed(const Value& list) { return encrypt(toJson(list)); }

void store(const char* key, const std::string& text) {
  userDefault().set(key, text);
  userDefault().flush();
}

// The copy outlives this installation, and so has its key to: the device's own goes with it.
bool hasLastingKey() { return !config().services["STORE_KEY"].toText().empty(); }

std::string outsideCopy() { return vqInterface().call("getSdcardAccount").toText(); }

// The account becomes the last one of the list. A known one keeps its type.
void putLast(Value& list, Value account) {
  for (size_t i = 0; i < list.size(); ++i) {
    if (list[i]["name_"] != account["name_"]) continue;
    account.set("type_", list[i]["type_"]);
    list.eraseAt(i);
    break;
  }
  list.push(account);
}

}  // namespace

LoginData::LoginData() : accounts_(opened(userDefault().getString(kAccounts))) {
  if (accounts_.isNull() && hasLastingKey()) {
    const std::string copy = outsideCopy();
    accounts_ = opened(copy);
    if (accounts_) store(kAccounts, copy);
  }
  if (accounts_.isNull()) accounts_ = Value::list();
  guest_ = opened(userDefault().getString(kGuest))[0];
}

Value LoginData::getLastRecord() const { return accounts_[accounts_.size() - 1]; }

void LoginData::saveLoginData(const std::string& type, const std::string& name,
                              const std::string& password) {
  if (name.empty()) return;
  const Value account{{"type_", type}, {"name_", name}, {"pwd_", password}};
  putLast(accounts_, account);
  Value newest = accounts_;
  while (newest.size() > kMostStored) newest.eraseAt(0);
  store(kAccounts, sealed(newest));
  copyOutside(account);
}

// The copy has accounts of earlier installations too; one that cannot be read is left alone.
void LoginData::copyOutside(const Value& account) const {
  if (!hasLastingKey()) return;
  std::string copy = outsideCopy();
  if (copy.empty()) {
    copy = userDefault().getString(kAccounts);
  } else {
    Value known = opened(copy);
    if (known.isNull()) return;
    for (const Value& same : known)
      if (same["name_"] == account["name_"] && same["pwd_"] == account["pwd_"]) return;
    putLast(known, account);
    copy = sealed(known);
  }
  vqInterface().call("saveSdcardAccount", {{"text", copy}});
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
  if (guest_["guestAccount_"] != "guest_" + std::to_string(playerId) || guest_["bind_"] == 1)
    return;
  guest_.set("bind_", 1);
  saveGuest();
}

bool LoginData::isGusetBind(const std::string& band, const std::string& guestAccount) const {
  return guest_["type_"] == band && guest_["guestAccount_"] == guestAccount && guest_["bind_"] == 1;
}

void LoginData::saveGuest() const { store(kGuest, sealed(Value::list({guest_}))); }

Value LoginData::GetSysNotice() const {
  constexpr int kSystem = 1;
  Value notices = Value::list();
  for (Value notice : base["broadcastList"]) {
    notice.set("types", kSystem);
    notices.push(notice);
  }
  return notices;
}
