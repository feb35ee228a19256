#include "module/public/script/utils/Validate.h"

#include <algorithm>

#include "engine/core/Text.h"

namespace {

bool isDigit(char c) { return c >= '0' && c <= '9'; }
bool isLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }

}  // namespace

bool isPwd(std::string_view text) {
  return text.size() >= 6 && text.size() <= 16 &&
         std::ranges::all_of(text, [](char c) { return isDigit(c) || isLetter(c); });
}

bool isMobileNumber(std::string_view text) {
  text = trim(text);
  return text.size() == 11 && text[0] == '1' && isOnlyNumber(text);
}

bool isVerifyCode(std::string_view text) { return text.size() == 6 && isOnlyNumber(text); }

bool isOnlyNumber(std::string_view text) {
  return !text.empty() && std::ranges::all_of(text, isDigit);
}

bool isWeChatAccount(std::string_view text) {
  return std::ranges::all_of(text, [](char c) { return c >= ' ' && c <= '~'; });
}
