/*
 * Turns bytes into MD5 or Base64 text and Base64 text back into bytes, with OpenSSL doing the
 * computation and the code around it taking care of sizes and padding.
 */
#include "engine/codec/Digest.h"

#include <openssl/evp.h>

#include <algorithm>

#include "engine/core/Text.h"

namespace {
const unsigned char* unsignedBytes(std::string_view bytes) {
  return reinterpret_cast<const unsigned char*>(bytes.data());
}
unsigned char* unsignedBytes(std::string& bytes) {
  return reinterpret_cast<unsigned char*>(bytes.data());
}
}  // namespace

std::string md5(std::string_view bytes) {
  unsigned char digest[16];
  EVP_Digest(bytes.data(), bytes.size(), digest, nullptr, EVP_md5(), nullptr);
  std::string text;
  // Two digits for each byte keep leading zeros, so the text has 32 characters.
  for (const auto byte : digest) text += textf("%02x", byte);
  return text;
}

std::string toBase64(std::string_view bytes) {
  // Each started group of 3 bytes becomes 4 characters: 4 bytes need 8.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // plus a terminating 0
  text.resize(
      size_t(EVP_EncodeBlock(unsignedBytes(text), unsignedBytes(bytes), int(bytes.size()))));
  return text;
}

std::optional<std::string> fromBase64(std::string_view text) {
  std::string compactText(text);
  std::erase_if(compactText, [](char c) { return c == '\r' || c == '\n'; });
  const size_t paddingStart = std::min(compactText.find('='), compactText.size());
  const size_t paddingLength = compactText.size() - paddingStart;
  if (paddingLength > 2 || compactText.find_first_not_of('=', paddingStart) != compactText.npos)
    return {};
  std::string bytes(compactText.size() / 4 * 3, '\0');
  if (compactText.size() % 4 != 0 ||
      EVP_DecodeBlock(unsignedBytes(bytes), unsignedBytes(compactText), int(compactText.size())) <
          0)
    return {};
  // EVP_DecodeBlock turns padding into zero bytes. "TWE=" gives 3 bytes, the last of which is
  // dropped here.
  bytes.resize(bytes.size() - paddingLength);
  return bytes;
}
