#include "module/game/others/GameLoginData.h"

#include "engine/file/UserDefault.h"
#include "module/public/script/utils/SavedAccounts.h"

namespace {

constexpr const char *kStored = "loginAccount", *kRemember = "pwdsave";

Value account(const std::string& name, const std::string& password) {
  return {{"name_", name}, {"pw_", GameLoginData::getPwdFlag() ? password : ""}};
}

}  // namespace

GameLoginData::GameLoginData() {
  if (const Value stored = savedAccounts(kStored); stored.isRecord()) store_ = stored;
}

void GameLoginData::addRecord(const std::string& kind, const std::string& name,
                              const std::string& password, Place place) {
  store_.set("lastType_", kind);
  if (name.empty()) return save();  // a guest has no name
  Value accounts = Value::list();
  if (place != Last) accounts.push(account(name, password));
  if (place != Only)
    for (const Value& other : withoutAccount(store_[kind], name)) accounts.push(other);
  if (place == Last) accounts.push(account(name, password));
  store_.set(kind, accounts);
  save();
}

void GameLoginData::removeRecord(const std::string& kind, const std::string& name) {
  store_.set(kind, withoutAccount(store_[kind], name));
  save();
}

void GameLoginData::replacePassword(const std::string& kind, const std::string& name,
                                    const std::string& password) {
  for (size_t i = 0; i < store_[kind].size(); ++i)
    if (store_[kind][i]["name_"] == name) store_.at(kind).at(i) = account(name, password);
  save();
}

void GameLoginData::savePwdFlag(bool remember) { userDefault().set(kRemember, remember); }

bool GameLoginData::getPwdFlag() { return userDefault().getBool(kRemember, true); }

void GameLoginData::save() const { saveAccounts(kStored, store_); }
