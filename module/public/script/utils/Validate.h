// What the forms accept: logins, bindings and the certificate of VIP players.
#pragma once

#include <string>
#include <string_view>

bool isPwd(std::string_view text);  // also the name of an account: 6 to 16 letters and digits
bool isMobileNumber(std::string_view text);  // blanks around it are fine
bool isVerifyCode(std::string_view text);    // six digits
bool isOnlyNumber(std::string_view text);
bool isWeChatAccount(std::string_view text);

// The first characters of a name that is longer, and "...".
std::string shortName(std::string_view name, size_t characters);
