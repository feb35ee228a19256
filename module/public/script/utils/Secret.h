// Texts that this device keeps and nobody else is to read: names and passwords of accounts. What is
// new is enciphered with the STORE_KEY of the settings, or with a key that the device draws for
// itself when there is none. Whatever was enciphered before stays readable: the device remembers
// its keys, in a file apart from what they lock.
#pragma once

#include <string>

std::string encrypt(const std::string& text);  // Base64; "" for ""
std::string decrypt(const std::string& text);  // "" also for what was not enciphered here
