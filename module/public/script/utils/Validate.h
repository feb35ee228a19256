// Checks what players enter in forms: accounts, passwords, phone numbers and codes.
#pragma once

#include <string>
#include <string_view>

bool isPwd(std::string_view text);  // also the name of an account: 6 to 16 letters and digits
bool isMobileNumber(std::string_view text);  // ignores blanks around it
bool isVerifyCode(std::string_view text);    // six digits
bool isOnlyNumber(std::string_view text);
bool isWeChatAccount(std::string_view text);  // only checks that it is printable ASCII

// Shortens a name that is longer than this, and adds "...".
std::string shortName(std::string_view name, size_t maxCharacters);
