/*
 * Checks the codecs in three ways: against fixed results, by undoing what they did, and with
 * damaged input. The decoders return an optional, so an empty text is a possible result, and only
 * a missing value means that the input was rejected. For signatures, OpenSSL itself creates the
 * keys and signs, which makes the check independent of the code under test.
 */
#include <gtest/gtest.h>
#include <openssl/evp.h>
#include <openssl/pem.h>

#include "engine/codec/Cipher.h"
#include "engine/codec/Digest.h"
#include "engine/codec/Gzip.h"
#include "engine/codec/Signature.h"

namespace {

// The lengths leave the remainders 0, 1 and 2 when divided by 3, which covers each kind of Base64
// padding. The text with zero bytes needs its explicit length, or it would end at the first zero.
const std::string kTexts[] = {"x", "1234", "12345678", std::string("\0\xFF\0", 3),
                              std::string(10'000, '\xE9')};

TEST(Digest, MatchesKnownResults) {
  EXPECT_EQ(md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
  // The last six bits are 63, which is "/" in the standard alphabet but "_" in the one for URLs.
  EXPECT_EQ(toBase64("a\xFF?"), "Yf8/");
  EXPECT_EQ(toBase64("ab"), "YWI=");
  EXPECT_EQ(fromBase64("YWJj\r\nZA==\n"), "abcd");
  EXPECT_EQ(fromBase64(""), "");
  // In turn: missing padding, a foreign character, a single digit, and padding in the middle or at
  // the start.
  for (const char* text : {"YWI", "YW!=", "Y===", "YW=I", "=YWI"})
    EXPECT_FALSE(fromBase64(text)) << text;
  for (const std::string& text : kTexts) EXPECT_EQ(fromBase64(toBase64(text)), text);
}

TEST(Cipher, MatchesKnownResults) {
  // XXTEA needs a key of 16 bytes, so this also pins how a key of 10 is filled up. The 31 bytes of
  // text become 36: filled up to 32, plus one word of 4.
  EXPECT_EQ(toBase64(xxteaEncrypt("Hello World! 你好，中国！", "1234567890")),
            "QncB1C0rHQoZ1eRiPM4dsZtRi9pNrp7sqvX76cFXvrrIHXL6");
  const std::string key("\x00\x01\x02\x03\x04\x05\x06\x07\x08\x09\x0a\x0b\x0c\x0d\x0e\x0f", 16);
  const std::string text("\x00\x11\x22\x33\x44\x55\x66\x77\x88\x99\xaa\xbb\xcc\xdd\xee\xff", 16);
  // Twenty Base64 digits are 15 bytes. The next group would mix the last byte of the first block
  // with the padding block, which makes the result 32 bytes long.
  EXPECT_EQ(toBase64(aesEncrypt(text, key)).substr(0, 20), "acTg2Gp7BDDYzbeAcLTF");
  EXPECT_EQ(aesEncrypt(text, key).size(), 32u);
}

TEST(Cipher, DecryptsOnlyValidInput) {
  for (const std::string& text : kTexts) {
    const std::string tea = xxteaEncrypt(text, "key"), aes = aesEncrypt(text, "12345678");
    EXPECT_EQ(xxteaDecrypt(tea, "key"), text);
    EXPECT_EQ(aesDecrypt(aes, "12345678"), text);
    // A wrong key may give either nothing or other bytes. Both are accepted here.
    EXPECT_NE(xxteaDecrypt(tea, "other"), text);
    EXPECT_FALSE(aesDecrypt(aes.substr(1), "12345678"));
  }
  // The last text has 20 bytes, a multiple of 4, so its length alone is no reason for XXTEA to
  // reject it.
  for (const char* bytes : {"", "1234", "12345", "no such cipher text."}) {
    EXPECT_FALSE(xxteaDecrypt(bytes, "key")) << bytes;
    EXPECT_FALSE(aesDecrypt(bytes, "key")) << bytes;
  }
}

TEST(Gzip, UnpacksOnlyCompleteInput) {
  for (const std::string& text : {std::string(), kTexts[0], std::string(1'000'000, 'a')}) {
    const std::string packed = gzip(text);
    EXPECT_EQ(packed.substr(0, 2), "\x1F\x8B");
    EXPECT_EQ(gunzip(packed), text);
    // The last 8 bytes of gzip data hold the checksum and the length. Without the final byte all
    // the text could still be unpacked, yet the result must be rejected.
    EXPECT_FALSE(gunzip(packed.substr(0, packed.size() - 1)));
  }
  EXPECT_FALSE(gunzip(""));
  EXPECT_FALSE(gunzip("no gzip at all"));
}

TEST(Signature, AcceptsOnlySignedBytes) {
  // The size of the RSA key is a variadic argument that OpenSSL reads as size_t, so a plain int
  // would not do.
  for (EVP_PKEY* key : {EVP_PKEY_Q_keygen(nullptr, nullptr, "RSA", size_t(2048)),
                        EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519")}) {
    BIO* pem = BIO_new(BIO_s_mem());
    PEM_write_bio_PUBKEY(pem, key);
    char* text;
    const auto length = size_t(BIO_get_mem_data(pem, &text));
    // The text belongs to the BIO and has no terminating zero, so it is copied with its length
    // before BIO_free().
    const std::string publicKey(text, length);
    unsigned char signature[512];
    size_t size = sizeof signature;
    EVP_MD_CTX* signer = EVP_MD_CTX_new();
    // No digest is named because Ed25519 does not accept one. It also can't sign in parts, hence
    // the single call of EVP_DigestSign(), which replaces the capacity in "size" with the actual
    // length.
    EVP_DigestSignInit(signer, nullptr, nullptr, nullptr, key);
    EVP_DigestSign(signer, signature, &size, reinterpret_cast<const unsigned char*>("update"), 6);
    EVP_MD_CTX_free(signer);
    EVP_PKEY_free(key);
    BIO_free(pem);

    const std::string proof(reinterpret_cast<char*>(signature), size);
    EXPECT_TRUE(hasValidSignature("update", proof, publicKey));
    EXPECT_FALSE(hasValidSignature("Update", proof, publicKey));
    EXPECT_FALSE(hasValidSignature("update", proof.substr(1), publicKey));
    EXPECT_FALSE(hasValidSignature("update", "", publicKey));
    EXPECT_FALSE(hasValidSignature("update", proof, "no key"));
  }
}

}  // namespace
