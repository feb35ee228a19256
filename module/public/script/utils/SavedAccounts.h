// The accounts that this device remembers, {name_, …} each, in lists where every name stands once.
// They lie among the settings, and nobody else reads them there.
#pragma once

#include "engine/core/Value.h"

Value savedAccounts(std::string_view setting);  // null when nothing is there that can be read
void saveAccounts(std::string_view setting, const Value& accounts);

// The same for a copy that somebody else keeps.
Value openAccounts(const std::string& text);
std::string sealAccounts(const Value& accounts);

Value withoutAccount(const Value& accounts, const Value& name);
