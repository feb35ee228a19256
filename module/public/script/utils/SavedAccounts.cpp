#include "module/public/script/utils/SavedAccounts.h"

#include "engine/file/Json.h"
#include "engine/file/UserDefault.h"
#include "module/public/script/utils/Secret.h"

Value savedAccounts(std::string_view setting) {
  return decryptAccounts(userDefault().getString(setting));
}

void saveAccounts(std::string_view setting, const Value& accounts) {
  userDefault().set(setting, encryptAccounts(accounts));
  userDefault().flush();
}

Value decryptAccounts(const std::string& text) {
  const std::string plain = decrypt(text);
  return plain.empty() ? Value() : parseJson(plain, "the saved accounts");
}

std::string encryptAccounts(const Value& accounts) { return encrypt(toJson(accounts)); }

Value withoutAccount(const Value& accounts, const Value& name) {
  Value others = Value::list();
  for (const Value& account : accounts)
    if (account["name_"] != name) others.push(account);
  return others;
}
