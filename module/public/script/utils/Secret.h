// Encrypts texts that are saved on this device, such as the names and passwords of accounts. The
// key is STORE_KEY from the settings, or a random key of this device if that is empty. Older texts
// can still be decrypted after a change: all keys are kept, in a separate file.
#pragma once

#include <string>

std::string encrypt(const std::string& text);           // Base64; "" for ""
std::string decrypt(const std::string& encryptedText);  // "" if no known key fits
