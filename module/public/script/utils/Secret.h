// Texts that this device keeps and nobody else is to read: names and passwords of accounts. The key
// is the STORE_KEY of the settings, which may not change once something is stored. Without one the
// device draws a key for itself, in a file apart from what it locks.
#pragma once

#include <string>

std::string encrypt(const std::string& text);  // Base64; "" for ""
std::string decrypt(const std::string& text);  // "" also for what was not enciphered here
