#include "engine/codec/Digest.h"

#include <openssl/evp.h>

#include <algorithm>

#include "engine/core/Text.h"

namespace {
std::string digest(std::string_view bytes, const EVP_MD* kind) {
  unsigned char sum[EVP_MAX_MD_SIZE];
  unsigned size = 0;
  EVP_Digest(bytes.data(), bytes.size(), sum, &size, kind, nullptr);
  std::string text;
  for (unsigned i = 0; i < size; ++i) text += textf("%02x", sum[i]);
  return text;
}

const unsigned char* raw(std::string_view bytes) {
  return reinterpret_cast<const unsigned char*>(bytes.data());
}
unsigned char* raw(std::string& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }
}  // namespace

std::string md5(std::string_view bytes) { return digest(bytes, EVP_md5()); }

std::string sha256(std::string_view bytes) { return digest(bytes, EVP_sha256()); }

std::string toBase64(std::string_view bytes) {
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // and a closing 0
  text.resize(size_t(EVP_EncodeBlock(raw(text), raw(bytes), int(bytes.size()))));
  return text;
}

std::optional<std::string> fromBase64(std::string_view text) {
  std::string code(text);
  std::erase_if(code, [](char c) { return c == '\r' || c == '\n'; });
  const size_t end = std::min(code.find('='), code.size());
  const size_t padding = code.size() - end;
  if (padding > 2 || code.find_first_not_of('=', end) != code.npos) return {};
  std::string bytes(code.size() / 4 * 3, '\0');
  if (code.size() % 4 != 0 || EVP_DecodeBlock(raw(bytes), raw(code), int(code.size())) < 0)
    return {};
  bytes.resize(bytes.size() - padding);
  return bytes;
}
