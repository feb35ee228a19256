// The accounts that are saved on this device: lists of records {name_, …}, with each name only
// once. They are encrypted and saved with the settings.
#pragma once

#include "engine/core/Value.h"

Value savedAccounts(std::string_view setting);  // null if there are none, or if they can't be read
void saveAccounts(std::string_view setting, const Value& accounts);

// The same for a copy that is saved elsewhere.
Value decryptAccounts(const std::string& text);
std::string encryptAccounts(const Value& accounts);

Value withoutAccount(const Value& accounts, const Value& name);
