/*
 * Turns accounts into encrypted JSON and back; the settings are one place to keep the result, and
 * callers can store the same text elsewhere.
 */
#include "module/public/script/utils/SavedAccounts.h"

#include "engine/file/Json.h"
#include "engine/file/UserDefault.h"
#include "module/public/script/utils/Secret.h"

Value savedAccounts(std::string_view settingKey) {
  return decryptAccounts(userDefault().getString(settingKey));
}

void saveAccounts(std::string_view settingKey, const Value& accounts) {
  userDefault().set(settingKey, encryptAccounts(accounts));
  userDefault().flush();
}

Value decryptAccounts(const std::string& encryptedText) {
  const std::string plainText = decrypt(encryptedText);
  // decrypt() also returns "" if no key fits, so unreadable accounts become null like missing
  // ones.
  return plainText.empty() ? Value() : parseJson(plainText, "the saved accounts");
}

std::string encryptAccounts(const Value& accounts) { return encrypt(toJson(accounts)); }

Value withoutAccount(const Value& accounts, const Value& name) {
  // Without other accounts, the result is an empty list, not null.
  Value otherAccounts = Value::list();
  for (const Value& account : accounts)
    if (account["name_"] != name) otherAccounts.push(account);
  return otherAccounts;
}
