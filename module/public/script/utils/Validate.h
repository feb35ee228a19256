// Checks what players enter in forms: accounts, passwords, phone numbers and codes.
#pragma once

#include <string_view>

bool isPwd(std::string_view text);  // 6 to 16 letters and digits
inline bool isAccountName(std::string_view text) { return isPwd(text); }  // has the same rule
bool isMobileNumber(std::string_view text);  // ignores blanks around it
bool isVerifyCode(std::string_view text);    // six digits
bool isOnlyNumber(std::string_view text);
bool isWeChatAccount(std::string_view text);  // only checks that it is printable ASCII
