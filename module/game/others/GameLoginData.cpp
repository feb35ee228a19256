#include "module/game/others/GameLoginData.h"

#include "engine/file/UserDefault.h"
#include "module/public/script/utils/SavedAccounts.h"

namespace {

constexpr const char *kAccountsSetting = "loginAccount", *kRememberSetting = "pwdsave";

Value account(const std::string& name, const std::string& password) {
  return {{"name_", name}, {"pw_", GameLoginData::getPwdFlag() ? password : ""}};
}

}  // namespace

GameLoginData::GameLoginData() {
  if (const Value savedLogins = savedAccounts(kAccountsSetting); savedLogins.isRecord())
    logins_ = savedLogins;
}

void GameLoginData::addRecord(const std::string& kind, const std::string& name,
                              const std::string& password, Place position) {
  logins_.set("lastType_", kind);
  if (name.empty()) return save();  // a guest has no name
  Value accounts = Value::list();
  if (position != Last) accounts.push(account(name, password));
  if (position != Only)
    for (const Value& other : withoutAccount(logins_[kind], name)) accounts.push(other);
  if (position == Last) accounts.push(account(name, password));
  logins_.set(kind, accounts);
  save();
}

void GameLoginData::removeRecord(const std::string& kind, const std::string& name) {
  logins_.set(kind, withoutAccount(logins_[kind], name));
  save();
}

void GameLoginData::replacePassword(const std::string& kind, const std::string& name,
                                    const std::string& password) {
  for (size_t i = 0; i < logins_[kind].size(); ++i)
    if (logins_[kind][i]["name_"] == name) logins_.at(kind).at(i) = account(name, password);
  save();
}

void GameLoginData::savePwdFlag(bool remember) { userDefault().set(kRememberSetting, remember); }

bool GameLoginData::getPwdFlag() { return userDefault().getBool(kRememberSetting, true); }

void GameLoginData::save() const { saveAccounts(kAccountsSetting, logins_); }
