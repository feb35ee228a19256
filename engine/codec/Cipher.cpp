/*
 * Encrypts and decrypts strings with XXTEA, which is written out here, and with AES, which is left
 * to OpenSSL. Both first turn the key into four words. XXTEA decryption undoes the rounds, and the
 * words within each round, in reverse order, so a change to mix(), the number of rounds or the
 * choice of the key word must be made for both directions. XXTEA recognizes unsuitable bytes by
 * the stored length, AES by the padding.
 */
#include "engine/codec/Cipher.h"

#include <openssl/evp.h>

#include <array>
#include <cstdint>
#include <cstring>
#include <vector>

#include "engine/core/Handle.h"

namespace {
using Words = std::vector<uint32_t>;

constexpr uint32_t kDelta = 0x9E3779B9;

std::array<uint32_t, 4> toKeyWords(std::string_view key) {
  std::array<uint32_t, 4> words{};
  std::memcpy(words.data(), key.data(), std::min(key.size(), sizeof words));
  return words;
}

uint32_t mix(uint32_t previous, uint32_t next, uint32_t sum, uint32_t keyWord) {
  return ((previous >> 5 ^ next << 2) + (next >> 3 ^ previous << 4)) ^
         ((sum ^ next) + (keyWord ^ previous));
}

std::string runAes(std::string_view bytes, std::string_view key, bool isEncryption,
                   bool& succeeded) {
  const Handle<EVP_CIPHER_CTX, EVP_CIPHER_CTX_free> cipher(EVP_CIPHER_CTX_new());
  const auto keyWords = toKeyWords(key);
  // The padding adds 1 to 16 bytes, so 16 bytes of text become 32. The string is cut to the size
  // really written below.
  std::string result(bytes.size() + 16, '\0');
  auto* output = reinterpret_cast<unsigned char*>(result.data());
  int outputSize = 0, finalSize = 0;
  succeeded =
      EVP_CipherInit_ex(cipher.get(), EVP_aes_128_ecb(), nullptr,
                        reinterpret_cast<const unsigned char*>(keyWords.data()), nullptr,
                        isEncryption) &&
      EVP_CipherUpdate(cipher.get(), output, &outputSize,
                       reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size())) &&
      EVP_CipherFinal_ex(cipher.get(), output + outputSize, &finalSize);
  result.resize(size_t(outputSize + finalSize));
  return result;
}
}  // namespace

std::string xxteaEncrypt(std::string_view text, std::string_view key) {
  if (text.empty()) return "";
  // One word more than the text fills, for its length: 5 bytes take 2 + 1 words, and the last word
  // is 5.
  Words words((text.size() + 3) / 4 + 1);
  std::memcpy(words.data(), text.data(), text.size());
  words.back() = uint32_t(text.size());

  const auto keyWords = toKeyWords(key);
  const size_t wordCount = words.size();
  // The words form a ring: the last one precedes the first.
  uint32_t previous = words.back(), sum = 0;
  for (size_t rounds = 6 + 52 / wordCount; rounds > 0; --rounds) {
    sum += kDelta;
    for (size_t i = 0; i < wordCount; ++i)
      previous = words[i] +=
          mix(previous, words[(i + 1) % wordCount], sum, keyWords[(i ^ sum >> 2) & 3]);
  }
  return {reinterpret_cast<const char*>(words.data()), wordCount * 4};
}

std::optional<std::string> xxteaDecrypt(std::string_view bytes, std::string_view key) {
  if (bytes.size() < 8 || bytes.size() % 4 != 0) return {};
  Words words(bytes.size() / 4);
  std::memcpy(words.data(), bytes.data(), bytes.size());

  const auto keyWords = toKeyWords(key);
  const size_t wordCount = words.size();
  uint32_t next = words.front();
  // Starts with the sum that encryption ended with. For 3 words that is 6 + 52 / 3 = 23 times
  // kDelta, so 23 subtractions lead back to 0.
  for (uint32_t sum = uint32_t(6 + 52 / wordCount) * kDelta; sum != 0; sum -= kDelta)
    for (size_t i = wordCount; i-- > 0;)
      next = words[i] -=
          mix(words[(i + wordCount - 1) % wordCount], next, sum, keyWords[(i ^ sum >> 2) & 3]);

  const size_t maxTextSize = (wordCount - 1) * 4, textSize = words.back();
  // The text must end within the last word before the length. With 3 words, only 5 to 8 bytes are
  // possible, and a wrong key is unlikely to produce such a number.
  if (textSize > maxTextSize || textSize + 4 <= maxTextSize) return {};
  return std::string(reinterpret_cast<const char*>(words.data()), textSize);
}

std::string aesEncrypt(std::string_view text, std::string_view key) {
  bool succeeded;
  return runAes(text, key, true, succeeded);
}

std::optional<std::string> aesDecrypt(std::string_view bytes, std::string_view key) {
  bool succeeded;
  std::string text = runAes(bytes, key, false, succeeded);
  if (!succeeded) return {};
  return text;
}
