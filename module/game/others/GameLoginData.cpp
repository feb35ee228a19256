/*
 * Keeps the account lists in one record, which the constructor loads and each change writes back
 * as a whole through save(). Beside the lists, the record holds "lastType_", which addRecord()
 * sets and getLastRecord() follows to the first account of that list. The password setting is
 * stored apart and looked up whenever an account record is built.
 */
#include "module/game/others/GameLoginData.h"

#include "engine/file/UserDefault.h"
#include "module/public/script/utils/SavedAccounts.h"

namespace {

constexpr const char *kAccountsSetting = "loginAccount", *kSavePasswordsSetting = "pwdsave";

Value accountRecord(const std::string& name, const std::string& password) {
  return {{"name_", name}, {"pw_", GameLoginData::getPwdFlag() ? password : ""}};
}

}  // namespace

GameLoginData::GameLoginData() {
  // Without a saved record, the empty one from the header stays, so that set() has a record to
  // work on.
  if (const Value savedLists = savedAccounts(kAccountsSetting); savedLists.isRecord())
    accountLists_ = savedLists;
}

void GameLoginData::addRecord(const std::string& loginKind, const std::string& name,
                              const std::string& password, Position position) {
  accountLists_.set("lastType_", loginKind);
  if (name.empty()) return save();  // a guest has no name
  Value accounts = Value::list();
  if (position != Last) accounts.push(accountRecord(name, password));
  // Leaving out the older entry of this name moves the account instead of listing it twice.
  if (position != Only)
    for (const Value& otherAccount : withoutAccount(accountLists_[loginKind], name))
      accounts.push(otherAccount);
  if (position == Last) accounts.push(accountRecord(name, password));
  accountLists_.set(loginKind, accounts);
  save();
}

void GameLoginData::removeRecord(const std::string& loginKind, const std::string& name) {
  accountLists_.set(loginKind, withoutAccount(accountLists_[loginKind], name));
  save();
}

void GameLoginData::replacePassword(const std::string& loginKind, const std::string& name,
                                    const std::string& password) {
  for (size_t i = 0; i < accountLists_[loginKind].size(); ++i)
    if (accountLists_[loginKind][i]["name_"] == name)
      accountLists_.at(loginKind).at(i) = accountRecord(name, password);
  save();
}

void GameLoginData::savePwdFlag(bool savePasswords) {
  userDefault().set(kSavePasswordsSetting, savePasswords);
}

bool GameLoginData::getPwdFlag() { return userDefault().getBool(kSavePasswordsSetting, true); }

void GameLoginData::save() const { saveAccounts(kAccountsSetting, accountLists_); }
