// Encryption with XXTEA and AES. A key is cut or padded with zeros to 16 bytes. Decryption returns
// nothing for bytes that weren't encrypted like this.
#pragma once

#include <optional>
#include <string>
#include <string_view>

// XXTEA over little-endian words, the last of which holds the length of the text.
std::string xxteaEncrypt(std::string_view text, std::string_view key);
std::optional<std::string> xxteaDecrypt(std::string_view bytes, std::string_view key);

// AES-128-ECB with the usual padding (PKCS #7).
std::string aesEncrypt(std::string_view text, std::string_view key);
std::optional<std::string> aesDecrypt(std::string_view bytes, std::string_view key);
