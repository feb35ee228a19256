// The MD5 digest, as lower-case hexadecimal text, and Base64.
#pragma once

#include <optional>
#include <string>
#include <string_view>

std::string md5(std::string_view bytes);

std::string toBase64(std::string_view bytes);
std::optional<std::string> fromBase64(std::string_view text);  // ignores line breaks
