/*
 * Holds the accounts as one record in memory and writes it whole to the user defaults after a
 * change: as JSON, enciphered with XXTEA, then in Base64. The constructor undoes these steps in
 * reverse.
 */
#include "module/game/data/login/GameLoginData.h"

#include "engine/codec/Cipher.h"
#include "engine/codec/Digest.h"
#include "engine/file/Json.h"
#include "engine/file/UserDefault.h"
#include "module/config/config.h"

namespace {

constexpr const char* kStored = "loginAccount";

std::string key() { return config().services["LOGIN_DATA_ENCRYPT_KEY"].toText(); }

}  // namespace

// Whatever cannot be read counts as nothing.
GameLoginData::GameLoginData() {
  const auto bytes = fromBase64(userDefault().getString(kStored));
  const auto text = bytes ? xxteaDecrypt(*bytes, key()) : std::nullopt;
  if (const Value stored = text ? parseJson(*text, kStored) : Value(); stored.isRecord())
    store_ = stored;
}

void GameLoginData::addRecord(const std::string& kind, const std::string& name,
                              const std::string& password) {
  // The name is taken out first so that it isn't listed twice. The rebuilt list then begins with
  // it, and getLastRecord relies on that when it reads index 0 of the last kind.
  removeRecord(kind, name);
  Value accounts = Value::list();
  if (!name.empty())  // a guest has none
    accounts.push({{"name_", name}, {"pw_", key().empty() ? "" : password}});
  for (const Value& account : store_[kind]) accounts.push(account);
  store_.set(kind, accounts);
  // This is set for a guest as well, although nothing was added to the list of that kind.
  store_.set("lastType_", kind);
  save();
}

void GameLoginData::removeRecord(const std::string& kind, const std::string& name) {
  Value others = Value::list();
  for (const Value& account : store_[kind])
    if (account["name_"] != name) others.push(account);
  store_.set(kind, others);
  save();
}

void GameLoginData::save() const {
  userDefault().set(kStored, toBase64(xxteaEncrypt(toJson(store_), key())));
  userDefault().flush();
}
