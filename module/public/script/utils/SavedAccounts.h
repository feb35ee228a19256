// The accounts that are saved on this device: lists of records {name_, …}, with each name only
// once. They are encrypted and saved with the settings.
#pragma once

#include "engine/core/Value.h"

// Null if there are none, or if they can't be read.
Value savedAccounts(std::string_view settingKey);
void saveAccounts(std::string_view settingKey, const Value& accounts);

// The same for a copy that is saved elsewhere.
Value decryptAccounts(const std::string& encryptedText);
std::string encryptAccounts(const Value& accounts);

Value withoutAccount(const Value& accounts, const Value& name);
